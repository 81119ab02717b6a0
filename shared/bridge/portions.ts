/**
 * The file list of a large build takes 60 MB. Sent as one message, it would block the page and the main process. Large
 * arguments are therefore sent in portions before the call itself.
 */
import { anything, isRecord, list, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { channelTable, endpoint } from './channels.ts'

/** The length of JSON text that the page and the main process can each handle within a few milliseconds. */
const PORTION_LENGTH = 200_000

export type Container = unknown[] | Record<string, unknown>

/** A unique id for the argument. Ids are never reused, not even after the page reloads. */
const parcel = text
const PortionCodec = record({
  parcel,
  /** The keys that lead from the argument to the list or record to which `entries` are added. */
  path: list(text),
  entries: anything,
})
type Portion = Omit<TypeOf<typeof PortionCodec>, 'parcel'>

export const LargeArgumentChannels = channelTable('/module/largeArgument', {
  add: endpoint(PortionCodec),
  /** Calls the named endpoint with the argument that was sent in portions. */
  ask: endpoint(record({ parcel, name: text }), anything),
})

export const isContainer = (value: unknown): value is Container => Array.isArray(value) || isRecord(value)

export const isLarge = (value: unknown): value is Container =>
  isContainer(value) && lengthOf(value) > PORTION_LENGTH

/** Estimates the length of the JSON text. Stops counting once the value is large. */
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

/** A file may be called "__proto__". A plain assignment would then change the prototype. */
export function addEntry(container: Container, key: string, value: unknown): void {
  if (Array.isArray(container)) container.push(value)
  else Object.defineProperty(container, key, { value, writable: true, enumerable: true, configurable: true })
}

const emptyLike = (container: Container): Container => (Array.isArray(container) ? [] : {})

/** The receiver must add the portions in this order. */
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
