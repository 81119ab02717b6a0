import { focusManager } from '@tanstack/react-query'
import { expect, onTestFinished, test } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { FetchErrorNetwork } from '../../../shared/request/failures.ts'
import { manualClock } from '../../../test/clock.ts'
import { scriptBackend } from '../../page-shell/data/scripted-backend.ts'
import { sortTracks } from './installations.ts'
import { followLatestBuilds } from './latest-builds.ts'
import type { LatestBuilds } from './latest-builds.ts'

const track = (name: string) => ({ id: name, name, builds: [] }) as never

test('the head builds are read again after each pause, and at once when they may have changed', async () => {
  const clock = manualClock()
  const published: LatestBuilds[] = []
  let looks = 0
  let isOffline = false
  const { forceUpdate, stop } = followLatestBuilds({
    apiAsyncParam: scriptBackend({}).apiAsyncParam,
    namespace: 'n',
    gameId: 'g',
    clock,
    fetchInterval: 30_000,
    async listTracks() {
      looks += 1
      // A track changes while the list is being read.
      if (looks === 3) forceUpdate()
      return isOffline ? left(FetchErrorNetwork.make({})) : right([track('Nightly')])
    },
    publish: (latest) => void published.push(latest),
  })
  onTestFinished(stop)

  await clock.advance(29_999)
  expect(looks).toBe(1)
  await clock.advance(1)
  expect(looks).toBe(2)
  isOffline = true
  forceUpdate()
  await clock.advance(0)
  expect(looks).toBe(4)
  expect(published).toEqual([1, 2].map(() => ({ tracks: [track('Nightly')], builds: [], versions: [] })))
  stop()
  await clock.advance(60_000)
  expect(looks).toBe(4)
})

test('the head builds are not polled while the window is hidden, unless they may have changed', async () => {
  const clock = manualClock()
  let looks = 0
  const { forceUpdate, stop } = followLatestBuilds({
    apiAsyncParam: scriptBackend({}).apiAsyncParam,
    namespace: 'n',
    gameId: 'g',
    clock,
    fetchInterval: 30_000,
    async listTracks() {
      looks += 1
      return right([])
    },
    publish: () => {},
  })
  onTestFinished(() => {
    stop()
    focusManager.setFocused(undefined)
  })
  focusManager.setFocused(false)
  await clock.advance(300_000)
  expect(looks).toBe(1)
  forceUpdate()
  await clock.advance(300_000)
  expect(looks).toBe(2)
  focusManager.setFocused(undefined)
  await clock.advance(0)
  expect(looks).toBe(3)
})

test('tracks are sorted by name, ignoring case', () => {
  const sorted = sortTracks([track('beta'), track('Alpha'), track('alpha')])
  expect(sorted.map(({ name }) => name)).toEqual(['Alpha', 'alpha', 'beta'])
})
