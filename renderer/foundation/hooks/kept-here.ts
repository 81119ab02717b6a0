/** Values that the page keeps on this machine, each in its own entry of local storage. */
import { decodeJson } from '../../../shared/core/codec.ts'
import type { Codec } from '../../../shared/core/codec.ts'
import { reportTo } from '../logging/page-logger.ts'

export interface KeptHere<Value, Missing = Value> {
  readonly key: string
  get(): Value | Missing
  set(value: Value): void
  forget(): void
}

/** With a full storage, the value is not remembered, but the member's choice still takes effect on the screen. */
function write(key: string, entry: string): void {
  try {
    localStorage.setItem(key, entry)
  } catch (error) {
    reportTo(`[localStorage] / ${key}`)(error)
  }
}

/**
 * A typed entry. The fallback is returned when the entry is missing or invalid:
 *
 *   const closedBanners = keptHere('closed-banners', list(text), [])
 */
export const keptHere = <Value>(key: string, codec: Codec<Value>, fallback: Value): KeptHere<Value> => ({
  key,
  get: () => decodeJson(codec, localStorage.getItem(key) ?? '') ?? fallback,
  set: (value) => write(key, JSON.stringify(value)),
  forget: () => localStorage.removeItem(key),
})

/** For entries of plain text instead of JSON, such as the query of a filtered list. */
export const keptTextHere = <Missing extends string | null = string>(
  key: string,
  fallback = '' as Missing,
): KeptHere<string, Missing> => ({
  key,
  get: () => localStorage.getItem(key) ?? fallback,
  set: (text) => write(key, text),
  forget: () => localStorage.removeItem(key),
})
