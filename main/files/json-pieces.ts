/** JSON of large records in pieces: as one text, that of a large build would take tens of megabytes at once. */
import { isRecord } from '../../shared/core/codec.ts'

const ENTRIES_IN_A_PIECE = 1000

/** The pieces together are what `JSON.stringify` gives. Lists and records of many entries are cut up. */
export function* jsonPieces(value: unknown): Generator<string> {
  const isList = Array.isArray(value)
  if (!isList && !isRecord(value)) return yield JSON.stringify(value)
  const keys = isList ? value.keys() : Object.keys(value)
  let piece = isList ? '[' : '{'
  let entries = 0
  for (const key of keys) {
    const entry: unknown = (value as Record<string | number, unknown>)[key]
    if (entry === undefined && !isList) continue
    if (entries > 0) piece += ','
    if (!isList) piece += `${JSON.stringify(key)}:`
    entries += 1
    if (isLarge(entry)) {
      yield piece
      yield* jsonPieces(entry)
      piece = ''
    } else {
      piece += JSON.stringify(entry) ?? 'null'
      if (entries % ENTRIES_IN_A_PIECE === 0) {
        yield piece
        piece = ''
      }
    }
  }
  yield piece + (isList ? ']' : '}')
}

function isLarge(value: unknown): boolean {
  if (Array.isArray(value)) return value.length > ENTRIES_IN_A_PIECE
  if (!isRecord(value)) return false
  let entries = 0
  for (const _key in value) if (++entries > ENTRIES_IN_A_PIECE) return true
  return false
}
