import { expect, onTestFinished, test } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { FetchErrorNetwork, FetchErrorWithResponse } from '../../../shared/request/failures.ts'
import { manualClock } from '../../../test/clock.ts'
import { installPageShell } from '../../foundation/testing/page-shell.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'
import { followManifests } from './manifest-maps.ts'
import type { ManifestMap } from './manifest-maps.ts'

type Sizes = Record<string, number>

/** A backend that returns the sizes of builds. */
function startMap(refreshRate: number, answer: () => Promise<void> = async () => {}) {
  installPageShell()
  const clock = manualClock()
  const sizes: Sizes = { a: 1, b: 2 }
  const published: ManifestMap<{ size: number }>[] = []
  const backend = { isOnline: true, asked: 0 }
  const map = followManifests<{ size: number }>(
    {
      logName: 'sizes',
      async fetch(_game, buildIds) {
        backend.asked += 1
        await answer()
        if (!backend.isOnline) return left(FetchErrorNetwork.make({}))
        return right(new Map(buildIds.map((id) => [id, { size: sizes[id]! }])))
      },
    },
    { game: {} as never, refreshRate, clock, publish: (next) => void published.push(next) },
  )
  onTestFinished(map.stop)
  return { clock, sizes, backend, map, published }
}

test.each([
  [500, 10],
  [2000, 5],
  [0, 0],
  [-1, 0],
])('a refresh rate of %i ms makes %i requests in 10 s', async (refreshRate, times) => {
  const { clock, backend, map } = startMap(refreshRate)
  await map.fetch(['a'])
  await clock.advance(10_000)
  expect(backend.asked).toBe(1 + times)
})

test('a refresh publishes only changes, and a failed one nothing', async () => {
  const { clock, sizes, backend, map, published } = startMap(1000)
  await map.fetch(['a', 'b'])
  const before = published.length
  await clock.advance(1000)
  backend.isOnline = false
  await clock.advance(1000)
  expect(published).toHaveLength(before)
  backend.isOnline = true
  sizes['b'] = 3
  await clock.advance(1000)
  expect(published).toHaveLength(before + 1)
  const [old, next] = published
    .slice(-2)
    .map(({ data }) => (data as { right: ReadonlyMap<string, object> }).right)
  expect(next!.get('a')).toBe(old!.get('a'))
  expect(next!.get('b')).toEqual({ size: 3 })
})

test('of two requests only the second result is used', async () => {
  const answers: (() => void)[] = []
  const { map, published } = startMap(-1, () => new Promise((resolve) => void answers.push(resolve)))
  const both = [map.fetch(['a']), map.fetch(['b'])]
  answers.reverse().forEach((answer) => answer())
  await Promise.all(both)
  expect(published.at(-1)).toEqual({ isFetching: false, data: right(new Map([['b', { size: 2 }]])) })
})

test('a new request replaces the refresh that is still running', async () => {
  const answers: (() => void)[] = []
  const { clock, sizes, map, published } = startMap(
    1000,
    () => new Promise((resolve) => void answers.push(resolve)),
  )
  const first = map.fetch(['a'])
  answers[0]!()
  await first
  sizes['a'] = 3
  await clock.advance(1000)
  const second = map.fetch(['b'])
  answers[2]!()
  await second
  answers[1]!()
  await clock.advance(0)
  expect(published.at(-1)).toEqual({ isFetching: false, data: right(new Map([['b', { size: 2 }]])) })
})

test('a request that has lost its connection is retried until it succeeds or the page is gone', async () => {
  const { clock, backend, map, published } = startMap(-1)
  backend.isOnline = false
  await map.fetch(['a'])
  expect(published.at(-1)!.data).toEqual(left(FetchErrorNetwork.make({})))
  backend.isOnline = true
  await clock.advance(0)
  expect(published.at(-1)).toEqual({ isFetching: false, data: right(new Map([['a', { size: 1 }]])) })
  expect(clock.pending()).toBe(0)
  backend.isOnline = false
  await map.fetch(['b'])
  map.stop()
  const { asked } = backend
  await clock.advance(60_000)
  expect(backend.asked).toBe(asked)
})

const failedWith = (code: number) => left(FetchErrorWithResponse.make({ code, url: '' }))

/** The first answer contains only "a". For the others the backend reports this failure. */
async function askForNames(failure: Reply<never>) {
  installPageShell()
  const clock = manualClock()
  const questions: string[][] = []
  const shown: ManifestMap<string>[] = []
  const map = followManifests<string>(
    {
      logName: 'names',
      async fetch(_game, buildIds, onFailure) {
        questions.push(buildIds)
        const known = questions.length === 1 ? ['a'] : buildIds
        if (known.length < buildIds.length) onFailure(failure)
        return right(new Map(known.map((id) => [id, id])))
      },
    },
    { game: {} as never, refreshRate: -1, clock, publish: (next) => void shown.push(next) },
  )
  onTestFinished(map.stop)
  await map.fetch(['a', 'b'])
  expect(shown.at(-1)!.data).toEqual(right(new Map([['a', 'a']])))
  return { clock, questions, shown }
}

test.each([
  ['a lost connection', left(FetchErrorNetwork.make({})), 0],
  ['a backend that fails', failedWith(503), 60_000],
])('only builds that are missing because of %s are requested again', async (_, failure, pauseMs) => {
  const { clock, questions, shown } = await askForNames(failure)
  await clock.advance(pauseMs)
  expect(shown.at(-1)!.data).toEqual(right(new Map(Object.entries({ a: 'a', b: 'b' }))))
  expect(questions).toEqual([['a', 'b'], ['b']])
  expect(clock.pending()).toBe(0)
})

test('builds that the backend does not know are not requested again', async () => {
  const { clock } = await askForNames(failedWith(404))
  expect(clock.pending()).toBe(0)
})
