/*
 * Runs the address cache and its warmer against a loopback server, and checks the redaction of
 * logged addresses directly. The server, the reply function, the refresh counter and the log are
 * shared by the whole file and reset before each test. The server looks up `answer` at each
 * request, so a test can replace it although the server is already running.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'

import { startLoopbackServer } from '../../../test/loopback-server.ts'
import type { LoopbackReply, LoopbackServer } from '../../../test/loopback-server.ts'
import { manualClock } from '../../../test/clock.ts'
import { InstallLogger } from './install-logger.ts'
import { runSecureURLWarmer, SecureURLManager, stripSecretFromURL } from './secure-urls.ts'

let server: LoopbackServer
let answer: (uuids: string[]) => LoopbackReply
let refreshes = 0
const log: string[] = []
const logger = new InstallLogger()
logger.subscribe('log', (entry) => log.push(entry.join(' ')))

beforeEach(async () => {
  answer = (uuids) => ({
    body: { urls: Object.fromEntries(uuids.map((uuid) => [uuid, `https://x/${uuid}`])) },
  })
  server = await startLoopbackServer(({ body }) => answer((JSON.parse(body) as { uuids: string[] }).uuids))
  refreshes = 0
  log.length = 0
})
afterEach(() => server.close())

const makeManager = (session: object | null = { access_token: 'token' }) =>
  new SecureURLManager({
    namespace: 'studio',
    buildId: 'info-1',
    logger,
    apiParamUnauthorized: { urls: { baseUrl: server.url } as never },
    asyncSessionGet: () => Promise.resolve(session as never),
    onUnauthorized: () => Promise.resolve((refreshes += 1)),
  })
const asked = () => server.requests.map(({ body }) => (JSON.parse(body) as { uuids: string[] }).uuids)

test('the address of a file is requested only once, until it is refused', async () => {
  const manager = makeManager()
  const outcomes = [manager.getOneAsync('a').promise, manager.getOneAsync('a').promise]
  // The entry for `a` is still pending and its promise is shared, so this call requests `b` and
  // `c` alone.
  const many = manager.getManyAsync(['a', 'b', 'c']).promiseMap
  expect(await Promise.all([...outcomes, ...many.values()])).toHaveLength(5)
  manager.getManyAsync(['a', 'b'])
  expect(log.at(-1)).toBe('SecureURLManager/getCacheMiss []')
  manager.markOneAsUnauthorized('a')
  expect(await manager.getOneAsync('a').promise).toMatchObject({ right: { url: 'https://x/a' } })
  expect(asked()).toEqual([['a'], ['b', 'c'], ['a']])
})

test('a file that is missing in the reply fails without affecting the others, and can be requested again', async () => {
  answer = () => ({ body: { urls: { a: 'https://x/a' } } })
  const manager = makeManager()
  const { promiseMap } = manager.getManyAsync(['a', 'b'])
  expect(await promiseMap.get('a')).toMatchObject({ _tag: 'Right' })
  expect(await promiseMap.get('b')).toMatchObject({
    left: { load: { sign: 'MissingKeyAfterFetchError', data: 'b' } },
  })
  // The failed entry has to leave the map, or later calls for `b` would get the same failure back
  // instead of a new request.
  expect([...manager.storage.urls.keys()]).toEqual(['a'])
})

test('a rejected session is refreshed, and without a session nothing is sent', async () => {
  answer = () => ({ status: 401 })
  expect(await makeManager().getOneAsync('a').promise).toMatchObject({ _tag: 'Left' })
  expect(refreshes).toBe(1)
  const outcome = await makeManager(null).getOneAsync('a').promise
  expect(outcome).toMatchObject({ left: { load: { sign: 'MissingSessionError' } } })
  expect(server.requests).toHaveLength(1)
})

// Repeated ids count once: `a, b, b, c` shrinks to three files, which are all skipped, so no call
// is made. With `d` and `e` added, those two remain.
test.each([
  [['a', 'b', 'b', 'c'], []],
  [['a', 'b', 'b', 'c', 'd', 'e'], [['d', 'e']]],
])(
  'for the queue %j the warmer requests all addresses except those of the first three files',
  async (queuedFileIds, expected) => {
    const manager = makeManager()
    const clock = manualClock()
    const warming = runSecureURLWarmer({
      manager,
      logger,
      clock,
      isActive: () => !manager.abortController.signal.aborted,
      queuedFileIds: () => queuedFileIds,
    })
    await clock.advance(10)
    // The reply comes from a real server, so this waits until no entry holds a promise. An earlier
    // abort could cancel the request, which carries the same signal.
    while ([...manager.storage.urls.values()].some((entry) => 'promise' in entry)) await clock.advance(1)
    // Ends the warmer's sleep of 10,000 ms, which the manual clock would not reach, and makes
    // `isActive` false.
    manager.abortController.abort()
    await warming
    expect(asked()).toEqual(expected)
  },
)

// With a query, the part before the first question mark stays readable. Without one, the path may
// hold the secret, so it is replaced too.
test.each([
  ['https://store.example/a/b?signature=x&y=?', 'https://store.example/a/b?[Redacted]'],
  ['https://store.example/a/secret', 'https://store.example/[Redacted]'],
  ['', '[Redacted]'],
])('%j is logged as %j', (url, expected) => {
  expect(stripSecretFromURL(url)).toBe(expected)
})
