/** Signs requests to the backend's assistant service. The key is derived from the member's token. */
import { buildSettings } from '../build-settings.ts'
import { systemClock } from '../core/clock.ts'
import type { Clock } from '../core/clock.ts'
import type { Fetch } from './api-param.ts'
import { StatusCodes } from './status-codes.ts'

/** The backend rejects signatures that are older than this. */
export const MAX_REQUEST_AGE_MS = 300_000

interface SigningTools {
  clock?: Clock
  crypto?: typeof globalThis.crypto
}

export interface RequestToSign {
  accessToken: string
  method: string
  url: string
  /** The body exactly as it is sent. */
  body?: string | undefined
}

const encoder = new TextEncoder()

const toHex = (bytes: Uint8Array): string =>
  Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')

async function hmacSHA256(
  { subtle }: typeof globalThis.crypto,
  key: Uint8Array<ArrayBuffer>,
  message: string,
): Promise<Uint8Array<ArrayBuffer>> {
  const hmacKey = await subtle.importKey('raw', key, { name: 'HMAC', hash: 'SHA-256' }, false, ['sign'])
  return new Uint8Array(await subtle.sign('HMAC', hmacKey, encoder.encode(message)))
}

/** Returns path and query. The host is not signed, because the backend doesn't know under which host it was called. */
function signedPath(url: string): string {
  const parsed = URL.parse(url)
  return parsed ? parsed.pathname + parsed.search : url
}

export async function generateSigningHeaders(
  { accessToken, method, url, body = '' }: RequestToSign,
  { clock = systemClock, crypto = globalThis.crypto }: SigningTools = {},
): Promise<Record<string, string>> {
  const { label, clientId } = buildSettings.requestSigning
  const timestamp = String(clock.now())
  const nonce = toHex(crypto.getRandomValues(new Uint8Array(16)))
  const signingKey = await hmacSHA256(crypto, encoder.encode(label), accessToken)
  const toSign = [timestamp, nonce, method.toUpperCase(), signedPath(url), body].join('\n')
  return {
    'x-kelvo-signature': toHex(await hmacSHA256(crypto, signingKey, toSign)),
    'x-kelvo-timestamp': timestamp,
    'x-kelvo-nonce': nonce,
    'x-kelvo-client-id': clientId,
  }
}

const urlOf = (target: Parameters<Fetch>[0]): string =>
  typeof target === 'string' ? target : target instanceof URL ? target.href : target.url

/** Returns how far the backend's clock is ahead of the given one, according to the "Date" header. */
function aheadBy(reply: Response, clock: Clock): number {
  const time = Date.parse(reply.headers.get('date') ?? '')
  return Number.isNaN(time) ? 0 : time - clock.now()
}

/**
 * Returns a `fetch` that signs each request. The backend rejects old signatures, and some members' clocks are hours
 * off. In that case the request is sent again with the backend's time.
 */
export function createSignedFetch(
  accessToken: string,
  { fetch, clock = systemClock, ...tools }: SigningTools & { fetch?: Fetch } = {},
): Fetch {
  let aheadMs = 0
  const backendClock: Clock = { ...clock, now: () => clock.now() + aheadMs }

  const sendSigned: Fetch = async (target, options) => {
    const { method = 'GET', body } = options ?? {}
    const signing = await generateSigningHeaders(
      { accessToken, method, url: urlOf(target), body: typeof body === 'string' ? body : undefined },
      { ...tools, clock: backendClock },
    )
    const headers = new Headers(options?.headers)
    for (const [name, value] of Object.entries(signing)) headers.set(name, value)
    const send = fetch ?? globalThis.fetch
    return send(target, { ...options, headers })
  }

  return async (target, options) => {
    const reply = await sendSigned(target, options)
    const isLate = Math.abs(aheadBy(reply, backendClock)) > MAX_REQUEST_AGE_MS
    if (reply.status !== StatusCodes.UNAUTHORIZED || !isLate) return reply
    aheadMs = aheadBy(reply, clock)
    await reply.body?.cancel()
    return sendSigned(target, options)
  }
}
