/**
 * Caches backend records that many cards need. Simultaneous requests for a record are combined, and followers are only
 * notified when it has changed.
 */
import { replaceEqualDeep } from '@tanstack/react-query'

import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { isLeft, isRight } from '../../../shared/core/result.ts'
import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import type { OfNamespace } from '../../foundation/backend/backend.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { isLostConnection } from '../../page-shell/data/calls/in-bulk.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'
import { isRecent } from './recent-answers.ts'

export interface RecordKind<Query, T> {
  keyOf(query: Query): string
  fetch(query: Query, caller: OfNamespace): Promise<Reply<T>>
}

interface Entry<T> {
  /** The result of the last request that has ended. */
  data: Reply<T> | null
  /** When that request was sent. */
  askedAt: number
  fetchPromise: Promise<Reply<T>> | null
}

export interface RecordCache<Query, T> {
  readonly id: symbol
  readonly events: BaseAppEvent<{ changeOne: { query: Query; data: Reply<T> | null } }>
  get(query: Query): Reply<T> | null
  isLoading(query: Query): boolean
  /** Requests all of these records again. Returns the replies in the same order. */
  fetch(queries: readonly Query[]): Promise<Reply<T>[]>
  /** Returns the known reply, even if it is an error. Makes a request only if there is none. */
  getOrFetch(query: Query): Promise<Reply<T>>
  follow(tell: () => void): RecordFollower<Query>
}

export interface RecordFollower<Query> {
  /** Replaces the list of followed records. New ones are requested, unless their data is recent. */
  show(queries: readonly Query[]): void
  stop: Unsubscribe
}

export function makeRecordCache<Query, T>(
  { keyOf, fetch }: RecordKind<Query, T>,
  caller: OfNamespace,
  clock: Clock = systemClock,
): RecordCache<Query, T> {
  const entries = new Map<string, Entry<T>>()
  const events: RecordCache<Query, T>['events'] = new BaseAppEvent()
  // With a time limit, since everybody who needs a record waits for the same request.
  const asked = { ...caller, apiAsyncParam: APIAsyncParam.withAnswerLimit(caller.apiAsyncParam) }
  const get = (query: Query) => entries.get(keyOf(query))?.data ?? null
  const isLoading = (query: Query) => Boolean(entries.get(keyOf(query))?.fetchPromise)

  async function load(query: Query, entry: Entry<T>): Promise<Reply<T>> {
    const before = entry.data
    const askedAt = clock.now()
    const reply = await fetch(query, asked)
      .then((fresh) => replaceEqualDeep(before, fresh))
      .finally(() => (entry.fetchPromise = null))
    entry.data = reply
    entry.askedAt = askedAt
    // An unchanged record does not notify its followers.
    if (reply !== before || isLeft(reply)) events.emit('changeOne', { query, data: reply })
    return reply
  }

  function fetchOne(query: Query): Promise<Reply<T>> {
    const key = keyOf(query)
    const entry = entries.get(key) ?? { data: null, askedAt: 0, fetchPromise: null }
    if (entry.fetchPromise) return entry.fetchPromise
    entries.set(key, entry)
    const fetching = load(query, entry)
    entry.fetchPromise = fetching
    if (!entry.data || isLeft(entry.data)) events.emit('changeOne', { query, data: entry.data })
    return fetching
  }

  function isKnown(query: Query): boolean {
    const { data = null, askedAt = 0 } = entries.get(keyOf(query)) ?? {}
    return data !== null && isRight(data) && isRecent(askedAt, clock.now())
  }

  function follow(tell: () => void): RecordFollower<Query> {
    let keys = new Set<string>()
    const stopListening = events.subscribe('changeOne', ({ query, data }) => {
      if (!keys.has(keyOf(query))) return
      tell()
      if (isLostConnection(data) && !isLoading(query)) clock.after(0, () => askAgain(query))
    })
    const askAgain = (query: Query) => {
      if (keys.has(keyOf(query))) fetchOne(query).catch(reportTo('[records] / read'))
    }
    return {
      show(queries) {
        const before = keys
        keys = new Set(queries.map(keyOf))
        const isNew = (query: Query) => !before.has(keyOf(query)) && !isKnown(query)
        for (const query of queries.filter(isNew)) fetchOne(query).catch(reportTo('[records] / read'))
      },
      stop() {
        keys = new Set()
        stopListening()
      },
    }
  }

  return {
    id: Symbol('records'),
    events,
    get,
    isLoading,
    fetch: (queries) => Promise.all(queries.map(fetchOne)),
    async getOrFetch(query) {
      return get(query) ?? fetchOne(query)
    },
    follow,
  }
}
