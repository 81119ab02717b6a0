/**
 * Cuts a markdown text into its outermost blocks, so that a growing answer draws only its last one again. A block is
 * settled once another one has begun behind it.
 */
import { fromMarkdown } from 'mdast-util-from-markdown'

/** Names that one block gives and another one uses: such a text has to be read as a whole. No longer name counts. */
const HAS_REFERENCES = /^ {0,3}\[[^[\]]{1,999}\]:/m

/** Fifty signs of lists and quotations, one behind another, at the beginning of a line. */
const DEEP_NESTING = /^(?:[ \t]*(?:>|(?:[-*+]|\d{1,9}[.)])(?=[ \t]))){50}/gm
const INVISIBLE = '\u200B'

/**
 * Nobody nests so deeply, but an answer may repeat what a stranger has written. A thousand lists in one another, in two
 * thousand letters, cannot be drawn, and the panel would fail each time it is opened.
 */
export const withoutDeepNesting = (text: string): string => text.replace(DEEP_NESTING, `${INVISIBLE}$&`)

export interface Blocks {
  settled: readonly string[]
  /** Where the last block begins, which may still change. */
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

/** A table that goes on need not be read to its end each time. */
function hasOnlyNewRows(text: string, known: Blocks): boolean {
  const rowBefore = known.text.lastIndexOf('\n|', known.text.lastIndexOf('\n') - 1) + 1
  return (
    rowBefore > known.start && text.startsWith(known.text) && /^(\|.*\n)+(\|.*)?$/.test(text.slice(rowBefore))
  )
}

export const listBlocks = ({ settled, start, text }: Blocks): string[] =>
  HAS_REFERENCES.test(text) ? [text] : [...settled, text.slice(start)]

/** Whether the fence around a block of code has not come to its end. */
export const isCodeOpen = (block: string): boolean => !/\n *(```|~~~)\s*$/.test(block)

/** Few enough to be drawn again with each word of the last one. */
const ROWS_AT_A_TIME = 20

const countCells = (line: string): number =>
  line
    .trim()
    .replace(/^\||\|$/g, '')
    .split(/(?<!\\)\|/).length

/** The same for the rows of a table, each part with the table's head. Null for whatever holds anything else. */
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
