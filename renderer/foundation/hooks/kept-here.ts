/** What this machine keeps for the page, one value in one entry of local storage. */
import { decodeJson } from '../../../shared/core/codec.ts'
import type { Codec } from '../../../shared/core/codec.ts'
import { reportTo } from '../logging/page-logger.ts'

export interface KeptHere<Value, Missing = Value> {
  readonly key: string
  get(): Value | Missing
  set(value: Value): void
  forget(): void
}

/** A full storage costs the memory of a choice, never the choice itself. */
function write(key: string, entry: string): void {
  try {
    localStorage.setItem(key, entry)
  } catch (error) {
    reportTo(`[localStorage] / ${key}`)(error)
  }
}

/**
 * The fallback stands for an entry that is missing or of another form:
 *
 *   const closedBanners = keptHere('closed-banners', list(text), [])
 */
export const keptHere = <Value>(key: string, codec: Codec<Value>, fallback: Value): KeptHere<Value> => ({
  key,
  get: () => decodeJson(codec, localStorage.getItem(key) ?? '') ?? fallback,
  set: (value) => write(key, JSON.stringify(value)),
  forget: () => localStorage.removeItem(key),
})

/** For entries that are the text itself, such as the query of a filtered list. */
export const keptTextHere = <Missing extends string | null = string>(
  key: string,
  fallback = '' as Missing,
): KeptHere<string, Missing> => ({
  key,
  get: () => localStorage.getItem(key) ?? fallback,
  set: (text) => write(key, text),
  forget: () => localStorage.removeItem(key),
})
