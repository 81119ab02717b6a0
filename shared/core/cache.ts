/*
 * Remembers computed values in three ways: one value in a cell until it is invalidated, one result
 * per argument object, and entries under string keys with an expiry time. In the keyed cache,
 * `get` falls back to `fetch`, which shares a running load and stores its result through `set`.
 * Listeners on `events` hear of stored and removed entries.
 */
import { systemClock } from './clock.ts'
import type { Clock } from './clock.ts'
import { BaseAppEvent } from './events.ts'

/** Marks an empty cell. A symbol, because null and undefined can be cached values. */
export const Empty = Symbol('Empty')

const make = <T>() => {
  const cell = {
    value: Empty as T | typeof Empty,
    set: (value: T) => {
      cell.value = value
    },
    invalidate: () => {
      cell.value = Empty
    },
  }
  return cell
}

function makeSyncFn<T>(compute: () => T) {
  const cell = make<T>()
  return {
    run(): T {
      // If `compute` throws, the cell stays empty and the next `run` tries again.
      if (cell.value === Empty) cell.set(compute())
      return cell.value as T
    },
    invalidate: cell.invalidate,
  }
}

export const InvalidateableHelper = { make, makeSyncFn }

/** Caches the result for each argument object in a weak map, so arguments can still be garbage-collected. */
export function memoize<Argument extends object, T>(compute: (argument: Argument) => T) {
  const results = new WeakMap<Argument, T>()
  return (argument: Argument): T => {
    const known = results.get(argument)
    if (known !== undefined) return known
    const result = compute(argument)
    // An undefined result looks the same as a missing one, so it is computed again on the next
    // call. Null is kept.
    if (result !== undefined) results.set(argument, result)
    return result
  }
}

export interface CacheEntry<T> {
  expireAt: number
  data: T
}

interface CacheEvents<T> {
  set: { id: string } & CacheEntry<T>
  add: { id: string } & CacheEntry<T>
  delete: { id: string }
}

/**
 * A cache that runs only one load per key at a time. Expired entries are still returned until `clean` or
 * `deleteExpired` removes them.
 */
export function makeMapCache<T>({
  expiry = 3000,
  clock = systemClock,
}: { expiry?: number; clock?: Clock } = {}) {
  const entries = new Map<string, CacheEntry<T>>()
  const loading = new Map<string, Promise<T>>()
  const events = new BaseAppEvent<CacheEvents<T>>()

  const cache = {
    events,
    getCacheMap: () => entries,
    getImmediate: (key: string): T | null => entries.get(key)?.data ?? null,
    get(key: string, loader: () => Promise<T>): Promise<T> {
      const entry = entries.get(key)
      return entry ? Promise.resolve(entry.data) : cache.fetch(key, loader)
    },
    // Ignores a stored entry, so a direct call refreshes the key. A failed load rejects for every
    // caller that shares it, and the next call starts a new one.
    fetch(key: string, loader: () => Promise<T>): Promise<T> {
      const pending = loading.get(key)
      if (pending) return pending
      const load = loader()
        .then((data) => {
          // Falsy data such as null, 0 or an empty string is returned but not stored, and an older
          // entry stays.
          if (data) cache.set(key, data)
          return data
        })
        .finally(() => loading.delete(key))
      loading.set(key, load)
      return load
    },
    set(key: string, data: T, expireAt = clock.now() + expiry) {
      // Must be read before `entries.set`, because afterwards the key is always present.
      const isNew = !entries.has(key)
      entries.set(key, { expireAt, data })
      events.emit('set', { id: key, data, expireAt })
      if (isNew) events.emit('add', { id: key, data, expireAt })
    },
    isExpired(key: string, now = clock.now()): boolean {
      const entry = entries.get(key)
      // With an expiry of 3000, an entry set at 10000 is not yet expired at 13000, but is at
      // 13001.
      return entry !== undefined && entry.expireAt < now
    },
    delete(key: string) {
      entries.delete(key)
      events.emit('delete', { id: key })
    },
    deleteExpired(key: string, now = clock.now()) {
      if (cache.isExpired(key, now)) cache.delete(key)
    },
    clean() {
      const now = clock.now()
      for (const key of entries.keys()) cache.deleteExpired(key, now)
    },
  }
  return cache
}
