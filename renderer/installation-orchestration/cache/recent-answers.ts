import type { QueryClient } from '@tanstack/react-query'

import { DAY_MS } from '../../../shared/core/clock.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import { hasChangedSince } from '../../foundation/backend/backend.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'

const RECENT_MS = 60_000

/**
 * Avoids hundreds of requests when a list is opened again within a minute. False if the member has changed something
 * since, or if the clock was set back.
 */
export const isRecent = (askedAtMs: number, nowMs = Date.now()): boolean =>
  Math.abs(nowMs - askedAtMs) < RECENT_MS && !hasChangedSince(askedAtMs)

interface Question<T> {
  /** Identifies this kind of question in the query cache. */
  key: readonly string[]
  ids: readonly string[]
  /** The result lacks unknown ids. */
  fetch(ids: string[]): Promise<Reply<ReadonlyMap<string, T>>>
  /** True for answers that never change. They are kept for a day, so they should be small. */
  isFinal?: ((answer: T) => boolean) | undefined
}

/** Only requests ids without an answer from the last minute and without a final answer. */
export async function askOrRecall<T>(
  client: QueryClient,
  { key, ids, fetch, isFinal }: Question<T>,
): Promise<Reply<ReadonlyMap<string, T>>> {
  const placeOf = (id: string) => [...key, id]
  if (isFinal) client.setQueryDefaults(key, { gcTime: DAY_MS })
  const known = new Map<string, T>()
  for (const id of ids) {
    const { data, dataUpdatedAt = 0 } = client.getQueryState<T>(placeOf(id)) ?? {}
    if (data !== undefined && (isFinal?.(data) || isRecent(dataUpdatedAt))) known.set(id, data)
  }
  const updatedAt = Date.now()
  const reply = await fetch(ids.filter((id) => !known.has(id)))
  if (isLeft(reply)) return reply
  for (const [id, answer] of reply.right) client.setQueryData(placeOf(id), answer, { updatedAt })
  return right(new Map([...known, ...reply.right]))
}
