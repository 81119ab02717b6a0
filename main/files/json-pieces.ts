/**
 * Turns large records into JSON piece by piece. As a single string, the JSON of a large build would take tens of
 * megabytes at once.
 */
import { isRecord } from '../../shared/core/codec.ts'

const ENTRIES_IN_A_PIECE = 200

/** The joined pieces equal the result of `JSON.stringify`. Only large lists and records are split. */
export function* jsonPieces(value: unknown): Generator<string> {
  if (Array.isArray(value)) yield* piecesOf(value, value.keys())
  else if (isRecord(value)) yield* piecesOf(value, Object.keys(value))
  else yield JSON.stringify(value)
}

function* piecesOf(value: object, keys: Iterable<string | number>): Generator<string> {
  const isList = Array.isArray(value)
  let piece = isList ? '[' : '{'
  let entries = 0
  for (const key of keys) {
    const entry: unknown = (value as Record<string | number, unknown>)[key]
    if (entry === undefined && !isList) continue
    if (entries > 0) piece += ','
    if (!isList) piece += `${JSON.stringify(key)}:`
    entries += 1
    const largeKeys = listKeysOfLarge(entry)
    if (largeKeys) {
      yield piece
      yield* piecesOf(entry as object, largeKeys)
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

/**
 * Returns null if the value is small enough for one piece. It returns the keys because listing a hundred thousand of
 * them twice would take too long.
 */
function listKeysOfLarge(value: unknown): Iterable<string | number> | null {
  if (Array.isArray(value)) return value.length > ENTRIES_IN_A_PIECE ? value.keys() : null
  if (!isRecord(value)) return null
  const keys = Object.keys(value)
  return keys.length > ENTRIES_IN_A_PIECE ? keys : null
}
