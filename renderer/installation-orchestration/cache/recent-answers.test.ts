import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { right } from '../../../shared/core/result.ts'
import { makeQueryClient } from '../../foundation/backend/query-client.ts'
import { askOrRecall } from './recent-answers.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const MINUTE_MS = 60_000

test('an answer is read again after a minute, unless it is final: then it is kept for a day', async () => {
  const client = makeQueryClient()
  const asked: string[][] = []
  const look = () =>
    askOrRecall(client, {
      key: ['manifests'],
      ids: ['complete', 'uploading'],
      isFinal: (state) => state === 'complete',
      async fetch(ids) {
        asked.push(ids)
        return right(new Map(ids.map((id) => [id, id])))
      },
    })
  const first = await look()
  expect(await look()).toEqual(first)
  await vi.advanceTimersByTimeAsync(20 * MINUTE_MS)
  expect(await look()).toEqual(first)
  vi.setSystemTime(Date.now() - 10 * MINUTE_MS)
  expect(await look()).toEqual(first)
  expect(asked).toEqual([['complete', 'uploading'], [], ['uploading'], ['uploading']])
  await vi.advanceTimersByTimeAsync(48 * 60 * MINUTE_MS)
  expect(client.getQueryCache().getAll()).toEqual([])
})
