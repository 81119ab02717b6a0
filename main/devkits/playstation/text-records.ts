/**
 * Reads the lists that the consoles' tools print:
 *
 *   - HostName: 192.0.2.40
 *     Default: true
 *   - HostName: 192.0.2.41
 */
import type { Codec } from '../../../shared/core/codec.ts'
import { PackageCodec } from '../../../shared/devkits/playstation/records.ts'
import type { Package } from '../../../shared/devkits/playstation/records.ts'

type TextRecord = ReadonlyMap<string, string>

/**
 * Returns the lines of each block. Only a dash in the first column starts a block; indented dashes belong to their
 * line.
 */
export function strToStrList(text: string): string[][] {
  const blocks: string[][] = [[]]
  for (const line of text.trim().split('\n')) {
    const beginsBlock = line.startsWith('-')
    if (beginsBlock) blocks.push([])
    const words = (beginsBlock ? line.slice(1) : line).trim()
    if (words !== '') blocks.at(-1)!.push(words)
  }
  return blocks.filter((block) => block.length > 0)
}

/** The text up to a second colon is the value. */
const splitLine = (line: string): [key: string, value: string] => {
  const [key = '', value = ''] = line.split(':')
  return [key.trim(), value.trim()]
}

export const strListToObjectList = (blocks: readonly string[][]): TextRecord[] =>
  blocks.map((block) => new Map(block.map(splitLine)))

/** Reads one field of a record. Undefined if it is missing or unclear. */
type FieldReader = (block: TextRecord) => unknown

export const word =
  (key: string): FieldReader =>
  (block) =>
    block.get(key)

export const flag =
  (key: string): FieldReader =>
  (block) =>
    ({ true: true, false: false })[block.get(key)?.toLowerCase() ?? '']

export const wordIfKnown =
  (key: string): FieldReader =>
  (block) =>
    block.get(key) === '<unknown>' ? null : block.get(key)

/** Names are in single quotes. */
export const quotedName =
  (key: string): FieldReader =>
  (block) =>
    /^'(.*)'$/s.exec(block.get(key) ?? '')?.[1] ?? ''

/** Skips blocks that lack a field of the codec. */
export function readRecords<T>(
  blocks: readonly string[][],
  codec: Codec<T>,
  fields: { readonly [Field in keyof T]?: FieldReader },
): T[] {
  const readers = Object.entries(fields) as [string, FieldReader][]
  return strListToObjectList(blocks)
    .map((block): unknown => Object.fromEntries(readers.map(([field, read]) => [field, read(block)])))
    .filter(codec.is)
}

/** Both consoles list the games on a devkit in the same form. */
export const readPackages = (output: string): Package[] =>
  readRecords(strToStrList(output), PackageCodec, {
    titleId: word('TitleId'),
    titleName: word('TitleName'),
    version: word('Version'),
    contentId: word('ContentId'),
  })
