import { expect, onTestFinished, test, vi } from 'vitest'

import { LOCAL_BLOCKS_CACHE_SIGNATURE } from '../../../shared/api/local-blocks-cache/local-blocks-cache.ts'
import { manualClock } from '../../../test/clock.ts'
import { makeBlocksCache } from './blocks-cache.ts'

function startCache() {
  const servers = new Map<string, string>()
  vi.stubGlobal('fetch', (address: string, { signal }: { signal: AbortSignal }) => {
    const { origin } = new URL(address)
    const body = servers.get(origin)
    if (body !== 'silent') return body ? Promise.resolve(new Response(body)) : Promise.reject(new Error())
    return new Promise((_answer, refuse) => signal.addEventListener('abort', () => refuse(signal.reason)))
  })
  onTestFinished(() => void vi.unstubAllGlobals())
  const clock = manualClock()
  const used: (string | null)[] = []
  const cache = makeBlocksCache({ clock, tellDownloader: (address) => void used.push(address) })
  onTestFinished(cache.stop)
  return { servers, clock, cache, used }
}

test('the downloader uses the address while the server answers, also during a check', async () => {
  const { servers, clock, cache, used } = startCache()
  const [near, other] = ['http://10.0.0.7:8080', 'http://10.0.0.8:8080']
  servers.set(near!, LOCAL_BLOCKS_CACHE_SIGNATURE)
  cache.setAddress(near!)
  expect(used).toEqual([])
  await clock.advance(60_000)
  expect(used).toEqual([near])

  servers.set(near!, 'silent')
  await clock.advance(14_000)
  expect(used).toEqual([near])
  await clock.advance(1000)
  expect(used).toEqual([near, null])
  servers.set(near!, LOCAL_BLOCKS_CACHE_SIGNATURE)
  await clock.advance(5000)
  expect(used).toEqual([near, null, near])

  // The old address still works, so it is used until the new one has been checked.
  cache.setAddress(other!)
  expect(used).toHaveLength(3)
  await clock.advance(0)
  expect(used.slice(3)).toEqual([null])
  cache.setAddress(near!)
  await clock.advance(0)
  cache.setAddress(null)
  expect(used.slice(4)).toEqual([near, null])
  expect(clock.pending()).toBe(0)
})

test('a late answer from the previous address does not affect the new one', async () => {
  const { servers, clock, cache, used } = startCache()
  const [slow, near] = ['http://10.0.0.7:8080', 'http://10.0.0.8:8080']
  servers.set(slow!, 'silent').set(near!, LOCAL_BLOCKS_CACHE_SIGNATURE)
  cache.setAddress(slow!)
  cache.setAddress(near!)
  await clock.advance(12_000)
  expect([cache.getState().address, used]).toEqual([near, [near]])
})
