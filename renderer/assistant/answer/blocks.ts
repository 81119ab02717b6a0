/**
 * Splits markdown into its top-level blocks, so that only the last block of a growing answer is drawn again. A block
 * is finished once the next one has begun.
 */
import { fromMarkdown } from 'mdast-util-from-markdown'

/**
 * Finds definitions such as "[name]:", which other blocks may refer to. Such a text must be parsed as a whole.
 * Markdown allows names of up to 999 characters.
 */
const HAS_REFERENCES = /^ {0,3}\[[^[\]]{1,999}\]:/m

/** Fifty markers of lists or quotations in a row, at the beginning of a line. */
const DEEP_NESTING = /^(?:[ \t]*(?:>|(?:[-*+]|\d{1,9}[.)])(?=[ \t]))){50}/gm
const INVISIBLE = '\u200B'

/**
 * An answer may quote a stranger's text with a thousand nested lists. Drawing it would crash the panel each time it
 * opens, so an invisible character turns the markers into plain text.
 */
export const withoutDeepNesting = (text: string): string => text.replace(DEEP_NESTING, `${INVISIBLE}$&`)

export interface Blocks {
  settled: readonly string[]
  /** Where the last block begins. This block may still change. */
  start: number
  text: string
}

export const NO_BLOCKS: Blocks = { settled: [], start: 0, text: '' }

export function cutBlocks(text: string, known = NO_BLOCKS): Blocks {
  if (hasOnlyNewRows(text, known)) return { ...known, text }
  const { settled, start } = text.startsWith(known.text) ? known : NO_BLOCKS
  const rest = text.slice(start)
  const begins = fromMarkdown(rest).children.map(({ position }) => position!.start.offset!)
  const lastBegin = begins.at(-1) ?? 0
  const ends = begins.slice(1)
  const blocks = ends.map((end, at) => rest.slice(begins[at], end))
  return { settled: [...settled, ...blocks], start: start + lastBegin, text }
}

/** True if the text is the known one with more rows in its last table. Then that table needs no parsing again. */
function hasOnlyNewRows(text: string, known: Blocks): boolean {
  const rowBefore = known.text.lastIndexOf('\n|', known.text.lastIndexOf('\n') - 1) + 1
  return (
    rowBefore > known.start && text.startsWith(known.text) && /^(\|.*\n)+(\|.*)?$/.test(text.slice(rowBefore))
  )
}

export const listBlocks = ({ settled, start, text }: Blocks): string[] =>
  HAS_REFERENCES.test(text) ? [text] : [...settled, text.slice(start)]

/** Whether the closing fence of a code block is still missing. */
export const isCodeOpen = (block: string): boolean => !/\n *(```|~~~)\s*$/.test(block)

/** So few that they can all be drawn again with each new word. */
const ROWS_AT_A_TIME = 20

const countCells = (line: string): number =>
  line
    .trim()
    .replace(/^\||\|$/g, '')
    .split(/(?<!\\)\|/).length

/**
 * Splits a long table into parts that each repeat the head, so that only the last part is drawn again. Null if the
 * block is no plain table.
 */
export function cutTable(block: string): string[] | null {
  if (HAS_REFERENCES.test(block)) return null
  const [head = '', line = '', ...rows] = block.trimEnd().split('\n')
  const isTable =
    head.startsWith('|') &&
    line.includes('-') &&
    /^[\s|:-]+$/.test(line) &&
    countCells(head) === countCells(line)
  if (!isTable) return null
  const parts = [rows.splice(0, ROWS_AT_A_TIME)]
  while (rows.length > 0) parts.push(rows.splice(0, ROWS_AT_A_TIME))
  return parts.map((part) => [head, line, ...part].join('\n'))
}
