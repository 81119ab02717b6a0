import { expect, test } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { FetchErrorNetwork, FetchErrorWithResponse } from '../../../shared/request/failures.ts'
import { manualClock } from '../../../test/clock.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'
import { makeRecordCache } from './record-cache.ts'

type Comet = { name: string }

const offline = left(FetchErrorNetwork.make({ detail: 'Failed to fetch' }))
const causedBy = (name: string) => left(FetchErrorNetwork.make({ error: { name } }))
const missing = left(FetchErrorWithResponse.make({ code: 404, url: '' }))

/** A backend whose answers the test sends. */
function startCache() {
  const waiting: { id: string; answer(reply: Reply<Comet>): void }[] = []
  const clock = manualClock()
  const cache = makeRecordCache<string, Comet>(
    {
      keyOf: (id) => id,
      fetch: (id) => new Promise((answer) => void waiting.push({ id, answer })),
    },
    {} as never,
    clock,
  )
  let drawn = 0
  return {
    cache,
    clock,
    asked: () => waiting.map(({ id }) => id),
    async answer(reply: Reply<Comet>) {
      waiting.shift()!.answer(reply)
      await clock.advance(0)
    },
    follow: () => cache.follow(() => drawn++),
    /** Returns how often followers were notified since the last call. */
    countDrawn: () => [drawn, (drawn = 0)][0],
  }
}

test('a record is requested once for everybody, and followers are only notified of changes', async () => {
  const { cache, asked, answer, follow, countDrawn } = startCache()
  const [card, list] = [follow(), follow()]
  card.show(['a'])
  list.show(['a', 'b'])
  list.show(['b', 'a'])
  expect(asked()).toEqual(['a', 'b'])
  await answer(right({ name: 'Comet' }))
  await answer(right({ name: 'Harbor' }))
  const known = cache.get('a')
  expect(countDrawn()).toBeGreaterThan(0)

  const again = cache.fetch(['a'])
  await answer(right({ name: 'Comet' }))
  expect(await again).toEqual([known])
  expect(cache.get('a')).toBe(known)
  expect(countDrawn()).toBe(0)

  void cache.fetch(['a'])
  await answer(right({ name: 'Comet 2' }))
  expect(countDrawn()).toBe(2)
})

test('a record from the last minute is not requested again when it is shown elsewhere', async () => {
  const { cache, clock, asked, answer, follow } = startCache()
  const open = () => follow().show(['a'])
  open()
  await answer(right({ name: 'Comet' }))
  await clock.advance(59_000)
  open()
  expect(asked()).toEqual([])
  void cache.fetch(['a'])
  expect(asked()).toEqual(['a'])
  await answer(right({ name: 'Comet' }))
  await clock.advance(60_000)
  open()
  expect(asked()).toEqual(['a'])
})

test('only a lost connection is retried, and only while the record is shown', async () => {
  const { cache, asked, answer, follow } = startCache()
  const card = follow()
  card.show(['a', 'gone'])
  await answer(offline)
  await answer(missing)
  expect(asked()).toEqual(['a'])
  await answer(offline)
  expect(asked()).toEqual(['a'])
  // Retrying these would fail in the same way for ever.
  card.show(['a', 'aborted', 'never sent'])
  await answer(offline)
  await answer(causedBy('AbortError'))
  await answer(causedBy('NeverSentError'))
  expect(asked()).toEqual(['a'])
  card.stop()
  await answer(offline)
  expect(asked()).toEqual([])

  expect(await cache.getOrFetch('gone')).toEqual(missing)
  expect(asked()).toEqual([])
})
