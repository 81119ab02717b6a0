import { expect, onTestFinished, test, vi } from 'vitest'

import { APIParamCallEvents } from '../../../shared/request/api-param-call.ts'
import { FetchErrorNetwork } from '../../../shared/request/failures.ts'
import { fetchGuardEvents } from '../../../shared/request/guards.ts'
import { manualClock } from '../../../test/clock.ts'
import { AppStateContainer } from './app-state.ts'
import { followNetwork } from './network.ts'

function follow(answers: boolean[]) {
  const clock = manualClock()
  const container = new AppStateContainer({} as ConstructorParameters<typeof AppStateContainer>[0])
  const fetch = vi.fn(async () => {
    if (answers.shift()) return new Response()
    throw new TypeError('Failed to fetch')
  })
  vi.stubGlobal('fetch', fetch)
  const stop = followNetwork(container, 'https://studio.test', clock)
  onTestFinished(() => {
    stop()
    vi.unstubAllGlobals()
  })
  const isLost = (expected: boolean) =>
    vi.waitFor(() => expect(container.state.app.hasNoNetwork).toBe(expected))
  return { clock, container, fetch, isLost }
}

test('the page reconnects by itself after a lost network', async () => {
  const { clock, fetch, isLost } = follow([false, false, false, true])
  APIParamCallEvents.emit('noNetwork', null)
  APIParamCallEvents.emit('noNetwork', null)
  await isLost(true)
  expect(fetch).toHaveBeenCalledTimes(1)
  await clock.advance(3000)
  await vi.waitFor(() => expect(fetch).toHaveBeenCalledTimes(2))
  // The system's "online" event triggers the next check early.
  await vi.waitFor(() => {
    window.dispatchEvent(new Event('online'))
    expect(fetch).toHaveBeenCalledTimes(4)
  })
  await isLost(false)
  expect(clock.pending()).toBe(0)
})

test('a short network outage hides no page, and a longer one is reported soon', async () => {
  const { clock, container, isLost } = follow([false, true])
  const lose = () => fetchGuardEvents.emit('error', FetchErrorNetwork.make({ detail: 'Failed to fetch' }))
  const changed = vi.fn()
  container.subscribe(changed)
  lose()
  await vi.waitFor(() => expect(clock.pending()).toBe(1))
  await clock.advance(3000)
  await vi.waitFor(() => expect(clock.pending()).toBe(0))
  expect(changed).not.toHaveBeenCalled()

  lose()
  await vi.waitFor(() => expect(clock.pending()).toBe(1))
  await clock.advance(3000)
  await isLost(true)
})

test('a single unreachable address does not count as a lost network', async () => {
  const { container, fetch } = follow([true])
  const changed = vi.fn()
  container.subscribe(changed)
  APIParamCallEvents.emit('noNetwork', null)
  await vi.waitFor(() => expect(fetch).toHaveBeenCalledTimes(1))
  await new Promise(setImmediate)
  expect(changed).not.toHaveBeenCalled()
})
