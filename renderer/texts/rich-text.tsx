import { cloneElement, createElement, Fragment, isValidElement } from 'react'
import type { ReactNode } from 'react'

import { fillPlaceholders, findText } from './lookup.ts'
import { parseTags } from './tags.ts'
import type { TextPart, TextTag } from './tags.ts'
import type { KnownTextKey, TextCount, TextValue, TextValues } from './text-keys.ts'

type Components = Readonly<Record<string, ReactNode>>

type RichTextProps<Key extends KnownTextKey> = {
  i18nKey: Key
  /**
   * The elements for the tags of the text: `{ 2: <a … /> }` for `<2>…</2>`. The key of a nested tag contains both
   * numbers, as in `'0.1'`. A tag without an element shows its content as plain text.
   */
  components?: Components
} & TextCount<Key> &
  (object extends TextValues<Key> ? { values?: undefined } : { values: TextValues<Key> })

const lineBreaks: Components = { br: <br />, line: <br /> }

/** Shows a text of the table and replaces its tags with elements such as links, bold text and line breaks. */
export function RichText<Key extends KnownTextKey>(props: RichTextProps<Key>): ReactNode {
  const { i18nKey, count } = props
  const components = { ...lineBreaks, ...props.components }
  const values: Record<string, TextValue | undefined> = { count, ...props.values }

  function renderParts(parts: readonly TextPart[], path: string): ReactNode[] {
    return parts.flatMap((part) =>
      typeof part === 'string' ? [fillPlaceholders(part, values)] : renderTag(part, path),
    )
  }

  function renderTag(tag: TextTag, path: string): ReactNode[] {
    const place = /^\d+$/.test(tag.name) ? `${path}${tag.name}` : tag.name
    const component = components[place]
    const content = renderParts(tag.parts, `${place}.`)
    if (isValidElement(component)) return [cloneElement(component, undefined, ...content)]
    return content.length > 0 || component === undefined ? content : [component]
  }

  return createElement(Fragment, undefined, ...renderParts(parseTags(findText(i18nKey, { count })), ''))
}
