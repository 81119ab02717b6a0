import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest'

import { startLoopbackServer } from '../../../test/loopback-server.ts'
import type { LoopbackServer } from '../../../test/loopback-server.ts'
import { manualClock } from '../../../test/clock.ts'
import { anything } from '../../core/codec.ts'
import { APIParamCall } from '../../request/api-param-call.ts'
import type { APIParam } from '../../request/api-param.ts'
import { fetchNextPage } from '../../request/pagination.ts'
import { operation, plainText, publicOperation, rest } from './operation.ts'

let server: LoopbackServer
let apiParam: APIParam

beforeAll(async () => {
  server = await startLoopbackServer(() => ({ body: '"reply"' }))
  apiParam = { accessToken: 'secret-token', urls: { baseUrl: `${server.url}/base/` } as APIParam['urls'] }
})
afterAll(() => server.close())
beforeEach(() => {
  server.requests.length = 0
})

const fetchThing = operation('GET things/{thingId}', anything)

describe('a path value', () => {
  test.each([
    ['a b', 'a%20b'],
    ['a/b?c#d%e', 'a%2Fb%3Fc%23d%25e'],
    ["$&+,;=:@!*'()-._~", "$&+,;=:@!*'()-._~"],
    ['%2e%2e', '%252e%252e'],
    ['...', '...'],
    [0, '0'],
  ])('%j is encoded as one segment', async (thingId, segment) => {
    await fetchThing({ apiParam, thingId })
    expect(server.requests[0]?.path).toBe(`/base/things/${segment}`)
  })

  test.each(['.', '..', ''])('%j is rejected without a request or a retry', async (thingId) => {
    const result = await APIParamCall.callWithRetry(apiParam, fetchThing, { thingId }, manualClock())
    expect(result).toMatchObject({ left: { load: { sign: 'FetchErrorNetwork' } } })
    expect(server.requests).toEqual([])
  })
})

type Filter = Record<string, unknown>
const query = rest<Filter>()
const fields = { b: null, a: [1, 2], c: undefined, d: false }

test.each([
  ['written', operation('GET things/', anything, { query }), '/base/things/?b=null&a=1%2C2&d=false'],
  [
    'left out',
    operation('GET things', anything, { query, nullsInQuery: 'dropped' }),
    '/base/things?a=1%2C2&d=false',
  ],
])('null in a query is %s', async (_, fetchThings, path) => {
  await fetchThings({ apiParam, ...fields })
  expect(server.requests[0]?.path).toBe(path)
})

test('an empty query keeps its "?" unless the operation sets `emptyQuery`', async () => {
  const urls: unknown[] = []
  const fetch: APIParam['fetch'] = async (url) => {
    urls.push(url)
    return new Response('null')
  }
  await operation('GET a/', anything, { query })({ apiParam: { ...apiParam, fetch } })
  await operation('GET a/', anything, { query, emptyQuery: 'none' })({ apiParam: { ...apiParam, fetch } })
  expect(urls).toEqual([`${server.url}/base/a/?`, `${server.url}/base/a`])
})

test('a body can include values from the path, and an empty record is sent as "{}"', async () => {
  const create = operation('POST games/{gameId}/tracks', anything, {
    body: (track: { name?: string; game_id?: string }, { gameId }) => ({ ...track, game_id: gameId }),
  })
  const save = operation('POST games/{gameId}', anything, { body: rest<object>() })
  await create({ apiParam, gameId: 'comet', name: 'main', game_id: 'other' })
  await save({ apiParam, gameId: 'comet' })
  expect(server.requests.map(({ body }) => body)).toEqual(['{"name":"main","game_id":"comet"}', '{}'])
})

test('a public operation never sends the token, even if it gets one', async () => {
  const result = await publicOperation('GET tos', plainText, { headers: 'none' })({ apiParam })
  expect(result).toEqual({ _tag: 'Right', right: '"reply"' })
  expect(server.requests[0]?.headers).not.toHaveProperty('authorization')
})

test('an operation can take its own abort signal in place of the caller’s', async () => {
  const create = operation('POST things', anything, { signal: 'own', body: rest<{ name: string }>() })
  const aborted = AbortSignal.abort()
  const param = { ...apiParam, abortControllerSignal: aborted }
  expect(await create({ apiParam: param, name: 'a' })).toMatchObject({ _tag: 'Right' })
  expect(server.requests[0]?.body).toBe('{"name":"a"}')
  expect(await create({ apiParam, name: 'a', signal: aborted })).toMatchObject({ _tag: 'Left' })
})

test('the error for a token that can’t be sent in a header does not contain the token', async () => {
  const result = await fetchThing({ apiParam: { ...apiParam, accessToken: 'secret\ntoken' }, thingId: 1 })
  expect(result._tag).toBe('Left')
  expect(JSON.stringify(result)).not.toContain('secret')
})

test('a paging link is requested below the same base URL', async () => {
  await fetchNextPage({ apiParam, path: '/things?limit=20&offset=20', codec: anything })
  await fetchNextPage({ apiParam, path: '//other.example/things', codec: anything })
  const paths = server.requests.map(({ path }) => path)
  expect(paths).toEqual(['/base/things?limit=20&offset=20', '/base/other.example/things'])
})
