import { afterEach, beforeEach, expect, test } from 'vitest'

import { SmartBuildChannels } from '../../../shared/installers/smart-build-channels.ts'
import { eventually, makeSmartBuildFixture } from '../testing/fixture.ts'
import type { SmartBuildFixture } from '../testing/fixture.ts'

const id = 'control-1'

let fixture: SmartBuildFixture
beforeEach(async () => {
  fixture = await makeSmartBuildFixture()
})
afterEach(() => fixture.close())

test('a page gets progress at most twice a second, and always the last message', async () => {
  const { clock, page, manager } = fixture
  const { state } = manager
  const job = { key: id, hasWaited: false, signal: new AbortController().signal }
  const heard = page.watch(SmartBuildChannels.downloadingStatus, id)
  await clock.advance(0)
  state.hold(state.downloadSimpleMap, job)
  let done = 0
  const tell = (files: number) => {
    for (let file = 0; file < files; file++) {
      const progress = { current: ++done, total: 1000 }
      state.events.emit('download', { controlId: id, progress })
    }
  }
  const counts = () => heard.all.map(({ current }) => current)

  tell(100)
  await clock.advance(499)
  expect(counts()).toEqual([1])
  await clock.advance(1)
  expect(counts()).toEqual([1, 100])
  tell(100)
  state.release(state.downloadSimpleMap, job)
  await eventually(counts).toEqual([1, 100, 200])
  await clock.advance(5000)
  expect(counts()).toEqual([1, 100, 200])
})

test('a page that starts to watch later gets the current progress, but nothing about work that has ended', async () => {
  const { clock, page, manager } = fixture
  const { state } = manager
  const job = { key: id, hasWaited: false, signal: new AbortController().signal }
  state.hold(state.stagingMap, job)
  state.events.emit('staging', { controlId: id, progress: { current: 7, total: 9 } })
  await clock.advance(500)
  const early = page.watch(SmartBuildChannels.stagingStatus, id)
  await eventually(() => early.all).toMatchObject([{ current: 7 }])

  state.release(state.stagingMap, job)
  early.stop()
  const late = page.watch(SmartBuildChannels.stagingStatus, id)
  await clock.advance(5000)
  expect(late.all).toEqual([])
})
