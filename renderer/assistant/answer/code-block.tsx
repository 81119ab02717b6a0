import { createContext, isValidElement, use, useDeferredValue, useMemo } from 'react'
import type { ReactNode } from 'react'

import { Button } from '../../widgets/screen/screen.ts'
import styles from './answer.module.css'
import { highlight } from './highlight.ts'

/** Whether the answer around is still being written. */
export const GrowingContext = createContext(false)

/** Shows a page that the assistant has written. */
export const ShowPreviewContext = createContext<(html: string) => void>(() => {})

interface Code {
  className?: string
  children?: ReactNode
}

/** Markdown gives a block of code as a `code` element whose class names the language. */
export function CodeBlock({ children }: { children: ReactNode }) {
  const { className = '', children: content } = isValidElement<Code>(children) ? children.props : {}
  const code = typeof content === 'string' ? content : ''
  const language = /language-(\S+)/.exec(className)?.[1] ?? ''
  const showPreview = use(ShowPreviewContext)
  if (language !== 'html') return <HighlightedCode code={code} language={language} />
  return (
    <Button buttonVariant="secondary" onClick={() => showPreview(code)}>
      HTML Preview
    </Button>
  )
}

function HighlightedCode({ code, language }: { code: string; language: string }) {
  // Waits for the answer's end, and then lets everything else go first.
  const isPlain = useDeferredValue(use(GrowingContext), true)
  const content = useMemo(() => (isPlain ? code : highlight(code, language)), [isPlain, code, language])
  return (
    <pre className={styles.code}>
      <code>{content}</code>
    </pre>
  )
}
