/** Highlights the syntax of code. Returns React elements, so that no markup from the code can run. */
import { toJsxRuntime } from 'hast-util-to-jsx-runtime'
import bash from 'highlight.js/lib/languages/bash'
import cpp from 'highlight.js/lib/languages/cpp'
import csharp from 'highlight.js/lib/languages/csharp'
import css from 'highlight.js/lib/languages/css'
import diff from 'highlight.js/lib/languages/diff'
import ini from 'highlight.js/lib/languages/ini'
import java from 'highlight.js/lib/languages/java'
import javascript from 'highlight.js/lib/languages/javascript'
import json from 'highlight.js/lib/languages/json'
import lua from 'highlight.js/lib/languages/lua'
import powershell from 'highlight.js/lib/languages/powershell'
import python from 'highlight.js/lib/languages/python'
import typescript from 'highlight.js/lib/languages/typescript'
import xml from 'highlight.js/lib/languages/xml'
import yaml from 'highlight.js/lib/languages/yaml'
import { createLowlight } from 'lowlight'
import type { ReactNode } from 'react'
import { Fragment, jsx, jsxs } from 'react/jsx-runtime'

const lowlight = createLowlight({
  bash,
  cpp,
  csharp,
  css,
  diff,
  ini,
  java,
  javascript,
  json,
  lua,
  powershell,
  python,
  typescript,
  xml,
  yaml,
})

/** Returns the code unchanged if its language is unknown, or if it is nested too deeply to be parsed. */
export function highlight(code: string, language: string): ReactNode {
  if (!lowlight.registered(language)) return code
  try {
    return toJsxRuntime(lowlight.highlight(language, code), { Fragment, jsx, jsxs })
  } catch {
    return code
  }
}
