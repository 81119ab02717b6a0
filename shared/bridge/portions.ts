/**
 * The list of a large build's files fills 60 MB. Taken in as one message it would hold up the main process, and sent as
 * one the page too, so the argument of such a call goes ahead of it in portions.
 */
import { anything, isRecord, list, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { channelTable, endpoint } from './channels.ts'

/** Characters of JSON text that either side is done with in a few milliseconds. */
const PORTION_LENGTH = 200_000

export type Container = unknown[] | Record<string, unknown>

/** Names the argument. No page uses one again that a page before it has used. */
const parcel = text
const PortionCodec = record({
  parcel,
  /** The keys that lead from the argument to the list or record which these entries continue. */
  path: list(text),
  entries: anything,
})
type Portion = Omit<TypeOf<typeof PortionCodec>, 'parcel'>

export const LargeArgumentChannels = channelTable('/module/largeArgument', {
  add: endpoint(PortionCodec),
  /** Asks the named endpoint with the argument that has come. */
  ask: endpoint(record({ parcel, name: text }), anything),
})

export const isContainer = (value: unknown): value is Container => Array.isArray(value) || isRecord(value)

export const isLarge = (value: unknown): value is Container =>
  isContainer(value) && lengthOf(value) > PORTION_LENGTH

/** About as long as the JSON text. Stops counting once the value is large. */
function lengthOf(value: unknown): number {
  if (typeof value === 'string') return value.length + 2
  if (!isContainer(value)) return 5
  let length = 2
  for (const key of Array.isArray(value) ? value.keys() : Object.keys(value)) {
    length += typeof key === 'string' ? key.length + 4 : 1
    length += lengthOf((value as Record<string | number, unknown>)[key])
    if (length > PORTION_LENGTH) break
  }
  return length
}

/** Keeps "__proto__", which may be a file's name, from being taken for something else. */
export function addEntry(container: Container, key: string, value: unknown): void {
  if (Array.isArray(container)) container.push(value)
  else Object.defineProperty(container, key, { value, writable: true, enumerable: true, configurable: true })
}

const emptyLike = (container: Container): Container => (Array.isArray(container) ? [] : {})

/** In the order in which they have to be put together again. */
export function* portionsOf(container: Container, path: string[] = []): Generator<Portion> {
  let entries = emptyLike(container)
  let length = 0
  for (const [key, value] of Object.entries(container)) {
    const isTakenApart = isLarge(value)
    addEntry(entries, key, isTakenApart ? emptyLike(value) : value)
    length += isTakenApart ? 0 : lengthOf(value)
    if (!isTakenApart && length < PORTION_LENGTH) continue
    yield { path, entries }
    if (isTakenApart) yield* portionsOf(value, [...path, key])
    entries = emptyLike(container)
    length = 0
  }
  yield { path, entries }
}
