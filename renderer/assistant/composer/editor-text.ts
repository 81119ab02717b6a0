/** What stands in the editor: plain text, and chips that stand for mentions. */
import { MENTION_QUERY_REGEX } from '../../../shared/text/mentions.ts'
import type { Mention, MentionSymbol } from '../../../shared/text/mentions.ts'
import { makeChip } from './mention-chip.tsx'

/** The text as it is sent. The editor ends in a line break of its own where the last line is empty. */
export const readText = (editor: Node): string => readPlace(editor).replace(/\n$/, '')

function readPlace(place: Node): string {
  const parts = Array.from(place.childNodes, (node) => {
    if (!(node instanceof HTMLElement)) return node.textContent ?? ''
    if (node.tagName === 'BR') return '\n'
    // Dictated lines come as elements of their own.
    return node.dataset['mention'] ?? `\n${readText(node)}`
  })
  return parts.join('')
}

export interface TypedMention {
  type: MentionSymbol
  query: string
}

function findAtCaret(editor: Node) {
  const { focusNode: node, focusOffset: caret, isCollapsed } = document.getSelection() ?? {}
  if (!(node instanceof Text) || !isCollapsed || !editor.contains(node)) return null
  const match = MENTION_QUERY_REGEX.exec(node.data.slice(0, caret))
  return match && { node, start: match.index, end: caret!, typed: match[0] }
}

/** The mention that is being typed, if the caret stands behind one. */
export function findTypedMention(editor: Node): TypedMention | null {
  const found = findAtCaret(editor)
  return found && { type: found.typed[0] as MentionSymbol, query: found.typed.slice(1) }
}

/** Puts a chip in the place of what was typed, and the caret behind it. */
export function placeMention(editor: HTMLElement, mention: Mention): void {
  const found = findAtCaret(editor)
  if (!found) return
  const { node, start, end } = found
  const { contentEditable } = editor
  document.getSelection()?.setBaseAndExtent(node, start, node, end)
  // Only what the browser itself inserts can be undone, and it inserts elements into rich text alone.
  editor.contentEditable = 'true'
  document.execCommand('insertHTML', false, `${makeChip(mention).outerHTML} `)
  editor.contentEditable = contentEditable
}
