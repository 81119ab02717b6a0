import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest'

import { manualClock } from '../../test/clock.ts'
import { startLoopbackServer } from '../../test/loopback-server.ts'
import type { LoopbackReply, LoopbackServer } from '../../test/loopback-server.ts'
import { anything, list, number, record, text } from '../core/codec.ts'
import { confidential } from './confidential.ts'
import { isTooLong } from './failures.ts'
import type { FetchErrors } from './failures.ts'
import { fetchFileGuard, fetchGuard, fetchGuardEvents, fetchGuardNonJSON } from './guards.ts'
import type { SlowCall } from './guards.ts'

let server: LoopbackServer
let answer: LoopbackReply | null

beforeAll(async () => {
  server = await startLoopbackServer(() => answer)
})
afterAll(() => server.close())
afterEach(() => {
  vi.restoreAllMocks()
  fetchGuardEvents.clear('error')
  fetchGuardEvents.clear('fetchLong')
})

const silenceConsole = () => vi.spyOn(console, 'error').mockImplementation(() => {})
const ask = () => fetch(`${server.url}/thing?signature=s3cret`)
const GameCodec = record({ size: number }, 'Game')

test.each<[string, LoopbackReply | null, unknown]>([
  ['a matching body', { body: { size: 1, more: true } }, { right: { size: 1, more: true } }],
  [
    'a body that does not match',
    { body: { size: 'big' } },
    {
      left: {
        load: {
          sign: 'FetchErrorDecode',
          data: { detail: 'Invalid value "big" supplied to : Game/size: number' },
        },
      },
    },
  ],
  [
    'an empty body',
    {},
    { left: { load: { sign: 'FetchErrorDecode', data: { detail: 'Unexpected end of JSON input' } } } },
  ],
  ['no content', { status: 204 }, { left: { load: { sign: 'FetchErrorDecode' } } }],
  [
    'an error response',
    { status: 404, headers: { 'x-tx-traceid': 't1' }, body: 'no such game' },
    {
      left: {
        load: {
          sign: 'FetchErrorWithResponse',
          data: { code: 404, traceId: 't1', detail: 'no such game' },
        },
      },
    },
  ],
  ['a lost connection', null, { left: { load: { sign: 'FetchErrorNetwork' } } }],
])('fetchGuard with %s', async (_, given, expected) => {
  silenceConsole()
  answer = given
  expect(await fetchGuard(ask, GameCodec)).toMatchObject(expected as object)
})

test('the body of a 202 or 204 is ignored and counts as null', async () => {
  answer = { status: 202, body: 'accepted' }
  expect(await fetchGuard(ask, anything)).toEqual({ _tag: 'Right', right: null })
})

test('an invalid address returns an error instead of throwing', async () => {
  silenceConsole()
  const result = await fetchGuard(async () => fetch(new URL('nowhere')), anything)
  expect(result).toMatchObject({
    left: { load: { sign: 'FetchErrorNetwork', data: { detail: 'Invalid URL' } } },
  })
})

test('an aborted request emits an error event but is not logged', async () => {
  const log = silenceConsole()
  const failures: FetchErrors[] = []
  fetchGuardEvents.subscribe('error', (failure) => failures.push(failure))
  await fetchGuard(() => fetch(server.url, { signal: AbortSignal.abort() }), anything)
  expect(failures).toMatchObject([{ load: { data: { error: { name: 'AbortError' } } } }])
  expect(log).not.toHaveBeenCalled()
})

describe('slow calls', () => {
  test.each<[string, number, LoopbackReply, Partial<SlowCall>[]]>([
    ['a call of 15 s is not slow', 15_000, { body: { size: 1 } }, []],
    ['a call of 16 s is slow', 16_000, { body: { size: 1 } }, [{ fetchDuration: 16 }]],
    ['a slow error response', 16_000, { status: 500 }, [{ errorType: 'FetchErrorWithResponse' }]],
    [
      'a slow response that is not JSON',
      16_000,
      { body: '<html>' },
      [{ errorType: 'maybeJSONFetchErrorDecode' }],
    ],
    ['a slow response with an unexpected record', 16_000, { body: {} }, [{ errorType: 'FetchErrorDecode' }]],
  ])('%s', async (_, ms, given, expected) => {
    silenceConsole()
    const clock = manualClock()
    const slowCalls: SlowCall[] = []
    fetchGuardEvents.subscribe('fetchLong', (call) => slowCalls.push(call))
    answer = given
    const doFetch = async () => {
      await clock.advance(ms)
      return ask()
    }
    await fetchGuard(doFetch, GameCodec, clock)
    expect(slowCalls).toMatchObject(expected)
  })

  test('a network error is never reported as slow', async () => {
    silenceConsole()
    const clock = manualClock()
    const slowCalls: SlowCall[] = []
    fetchGuardEvents.subscribe('fetchLong', (call) => slowCalls.push(call))
    await fetchGuard(
      async () => {
        await clock.advance(20_000)
        throw new TypeError('fetch failed')
      },
      anything,
      clock,
    )
    expect(slowCalls).toEqual([])
  })
})

describe('secrets', () => {
  const KeyCodec = confidential(record({ key: text, uses: number }, 'Key'))

  test.each<[string, LoopbackReply]>([
    ['in a list of confidential records', { body: [{ key: ['s3cret'], uses: 's3cret' }] }],
    ['in a response that is not JSON', { body: 's3cret' }],
    ['in a record where a list is expected', { body: { keys: ['s3cret'] } }],
  ])('%s appear neither in the log nor in the error', async (_, given) => {
    const log = silenceConsole()
    answer = given
    const result = await fetchGuard(ask, list(KeyCodec))
    expect(result._tag).toBe('Left')
    expect(JSON.stringify([result, log.mock.calls])).not.toContain('s3cret')
  })

  test('the log contains no values of other records and no queries of addresses', async () => {
    const log = silenceConsole()
    answer = { body: { size: 's3cret' } }
    await fetchGuard(ask, GameCodec)
    answer = { status: 403, body: '<Url>https://cdn.x/f?signature=s3cret</Url>' }
    await fetchGuardNonJSON(ask)
    await fetchFileGuard(ask)
    expect(log).toHaveBeenCalledTimes(3)
    expect(JSON.stringify(log.mock.calls)).not.toContain('s3cret')
  })

  test('an invalid signed address does not appear in the error', async () => {
    const log = silenceConsole()
    const result = await fetchFileGuard(() => fetch('http//cdn.x/f?signature=s3cret'))
    expect(result).toMatchObject({ left: { load: { sign: 'FetchErrorNetwork' } } })
    expect(JSON.stringify([result, log.mock.calls])).not.toContain('s3cret')
  })
})

test('the other guards return the response itself or its text', async () => {
  answer = { headers: { 'content-range': 'bytes 0-0/7' }, body: 'a' }
  const reply = await fetchGuardNonJSON(ask)
  expect(reply._tag === 'Right' && reply.right.headers.get('content-range')).toBe('bytes 0-0/7')
  expect(await fetchFileGuard(ask)).toEqual({ _tag: 'Right', right: 'a' })
})

describe('the text of a file', () => {
  const TEXT = 'Größe: 2 €'
  const utf16 = (isBigEndian: boolean) => {
    const bytes = Buffer.from(`\ufeff${TEXT}`, 'utf16le')
    return isBigEndian ? bytes.swap16() : bytes
  }
  const inPieces = (bytes: Uint8Array) =>
    new ReadableStream<Uint8Array>({
      start(pieces) {
        for (const byte of bytes) pieces.enqueue(Uint8Array.of(byte))
        pieces.close()
      },
    })

  test.each([
    ['UTF-8', Buffer.from(TEXT)],
    ['UTF-8 with a byte order mark', Buffer.from(`\ufeff${TEXT}`)],
    ['UTF-16, low byte first', utf16(false)],
    ['UTF-16, high byte first', utf16(true)],
  ])('is decoded from %s, even if it arrives byte by byte', async (_, bytes) => {
    for (const body of [bytes, inPieces(bytes)]) {
      expect(await fetchFileGuard(async () => new Response(body))).toEqual({ _tag: 'Right', right: TEXT })
    }
  })

  test('is not read if it is too long for a string after decompression', async () => {
    silenceConsole()
    const piece = new Uint8Array(2 ** 26)
    const endless = new ReadableStream({ pull: (pieces) => pieces.enqueue(piece) })
    const result = await fetchFileGuard(
      async () => new Response(endless, { headers: { 'content-length': '1000' } }),
    )
    expect(result._tag === 'Left' && isTooLong(result.left)).toBe(true)
  })
})
