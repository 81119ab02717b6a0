import { createHmac } from 'node:crypto'

import { expect, test } from 'vitest'

import { manualClock } from '../../test/clock.ts'
import { buildSettings } from '../build-settings.ts'
import { createSignedFetch, generateSigningHeaders } from './signing.ts'

const { label, clientId } = buildSettings.requestSigning
const accessToken = 'secret-token'

/** Computes the signature as the backend does. */
function expectedSignature(headers: Headers, method: string, path: string, body: string): string {
  const key = createHmac('sha256', label).update(accessToken).digest()
  const lines = [headers.get('x-kelvo-timestamp'), headers.get('x-kelvo-nonce'), method, path, body]
  return createHmac('sha256', key).update(lines.join('\n')).digest('hex')
}

test('the signing settings have the lengths that the backend expects', () => {
  expect([label.length, clientId.length]).toEqual([34, 15])
})

test.each([
  ['https://backend.example/base/ai/namespaces/ns/messages?x=1', '/base/ai/namespaces/ns/messages?x=1'],
  ['/ai/messages', '/ai/messages'],
])('the signature of %s covers the path and query but not the host', async (url, path) => {
  const clock = manualClock(1234)
  const headers = new Headers(await generateSigningHeaders({ accessToken, method: 'get', url }, { clock }))
  expect(headers.get('x-kelvo-timestamp')).toBe('1234')
  expect(headers.get('x-kelvo-nonce')).toMatch(/^[0-9a-f]{32}$/)
  expect(headers.get('x-kelvo-signature')).toBe(expectedSignature(headers, 'GET', path, ''))
})

test('a signed fetch signs the body that it sends and keeps the other headers', async () => {
  let sent: RequestInit | undefined
  const signedFetch = createSignedFetch(accessToken, {
    fetch: async (_, options) => {
      sent = options
      return new Response()
    },
  })
  const body = '{"text":"größer"}'
  const headers = { 'X-Kelvo-Nonce': 'forged', accept: 'text/event-stream' }
  await signedFetch(new URL('https://backend.example/ai'), { method: 'post', headers, body })
  const sentHeaders = new Headers(sent?.headers)
  expect(sent?.body).toBe(body)
  expect(sentHeaders.get('accept')).toBe('text/event-stream')
  expect(sentHeaders.get('x-kelvo-signature')).toBe(expectedSignature(sentHeaders, 'POST', '/ai', body))
})

test.each([
  ['an hour behind', -3_600_000, 2],
  ['half a day ahead', 43_200_000, 2],
  ['right but whose token is invalid', 0, 1],
])('a request from a machine whose clock is %s', async (_, offMs, expected) => {
  const backend = manualClock()
  const times: number[] = []
  const signedFetch = createSignedFetch(accessToken, {
    clock: manualClock(backend.now() + offMs),
    fetch: async (_target, options) => {
      times.push(Number(new Headers(options?.headers).get('x-kelvo-timestamp')))
      const isTaken = offMs !== 0 && times.at(-1) === backend.now()
      return new Response('', {
        status: isTaken ? 200 : 401,
        headers: { date: new Date(backend.now()).toUTCString() },
      })
    },
  })
  const { status } = await signedFetch('https://backend.example/ai')
  expect([status, times.length]).toEqual([offMs === 0 ? 401 : 200, expected])
  if (offMs !== 0) expect((await signedFetch('https://backend.example/ai')).ok && times.length).toBe(3)
})
