/*
 * Runs `verifyAddress` against a loopback server and reduces each result to one word: "verified"
 * or the sign of the error. The path in the address selects how the server answers, so one server
 * covers every outcome.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'

import { startLoopbackServer } from '../../../test/loopback-server.ts'
import type { LoopbackReply, LoopbackServer } from '../../../test/loopback-server.ts'
import { LOCAL_BLOCKS_CACHE_SIGNATURE, verifyAddress } from './local-blocks-cache.ts'

let server: LoopbackServer
/**
 * `/other` differs from the signature by a single line break, which shows that the match is exact.
 * `/cut` breaks off inside the body, so the request succeeds and only reading the text fails.
 */
const answers: Record<string, LoopbackReply | null> = {
  '/cache/healthz': { body: LOCAL_BLOCKS_CACHE_SIGNATURE },
  '/other/healthz': { body: `${LOCAL_BLOCKS_CACHE_SIGNATURE}\n` },
  '/cut/healthz': { body: 'kelvo', isCutOff: true },
  '/gone/healthz': null,
}

beforeAll(async () => {
  // `??` treats a null entry like a missing one, so `in` has to tell them apart: `/gone/healthz`
  // is listed and passes on its null, while `/missing/healthz` isn't listed and gets a 404.
  server = await startLoopbackServer(
    ({ path }) => answers[path] ?? (path in answers ? null : { status: 404 }),
  )
})
afterAll(() => server.close())

async function outcomeOf(address: string): Promise<string> {
  const result = await verifyAddress({ address })
  return result._tag === 'Left' ? result.left.load.sign : 'verified'
}

test.each([
  ['/cache', 'verified'],
  ['/cache/', 'verified'],
  ['/other', 'LocalBlocksCacheSignatureError'],
  ['/cut', 'LocalBlocksCacheResponseBodyError'],
  ['/missing', 'FetchErrorWithResponse'],
  ['/gone', 'FetchErrorNetwork'],
])('a server at %s: %s', async (path, outcome) => {
  // "/cache" and "/cache/" must both lead to `/cache/healthz`; a doubled slash would find no entry
  // and end in a 404.
  expect(await outcomeOf(server.url + path)).toBe(outcome)
})

test.each(['localhost:8080', '10.0.0.7:8080', '10.0.0.7', '', 'file:///tmp'])(
  'the address %j is rejected without a request',
  async (address) => {
    // The server is shared with the tests above and has already counted their requests, so the
    // count is compared with its earlier value and not with zero.
    const before = server.requests.length
    expect(await outcomeOf(address)).toBe('LocalBlocksCacheFormatError')
    expect(server.requests.length).toBe(before)
  },
)
