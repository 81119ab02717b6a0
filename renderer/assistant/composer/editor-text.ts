/** Reads and edits the content of the editor: plain text, with chips for mentions. */
import { MENTION_QUERY_REGEX } from '../../../shared/text/mentions.ts'
import type { Mention, MentionSymbol } from '../../../shared/text/mentions.ts'
import { makeChip } from './mention-chip.tsx'

/** The text to send. If the last line is empty, the browser adds a line break, which is removed here. */
export const readText = (editor: Node): string => readPlace(editor).replace(/\n$/, '')

function readPlace(place: Node): string {
  const parts = Array.from(place.childNodes, (node) => {
    if (!(node instanceof HTMLElement)) return node.textContent ?? ''
    if (node.tagName === 'BR') return '\n'
    // Dictation puts each line into an element of its own.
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

/** The mention that is being typed. Null unless the caret is right behind one. */
export function findTypedMention(editor: Node): TypedMention | null {
  const found = findAtCaret(editor)
  return found && { type: found.typed[0] as MentionSymbol, query: found.typed.slice(1) }
}

/** Replaces the typed text with a chip, and puts the caret behind it. */
export function placeMention(editor: HTMLElement, mention: Mention): void {
  const found = findAtCaret(editor)
  if (!found) return
  const { node, start, end } = found
  const { contentEditable } = editor
  document.getSelection()?.setBaseAndExtent(node, start, node, end)
  // Undo only covers what the browser inserts itself, and it inserts elements only in rich text mode.
  editor.contentEditable = 'true'
  document.execCommand('insertHTML', false, `${makeChip(mention).outerHTML} `)
  editor.contentEditable = contentEditable
}
