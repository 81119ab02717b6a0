/** The HTTP client that downloads blocks. It can be replaced by another, such as the desktop shell's own. */
import type { Readable } from 'node:stream'

import type { Dispatcher } from 'undici'

export interface BlockReplyHead {
  status: number
  headers: Record<string, string | string[] | undefined>
}

/**
 * Takes over a piece of a body, including its memory. The next piece arrives only after the returned promise, if any,
 * has resolved.
 */
export type TakePiece = (piece: unknown) => Promise<void> | undefined

export interface BlockReply extends BlockReplyHead {
  /**
   * Resolves when the body is complete. Each piece is passed on as soon as it arrives, so nothing is lost if the
   * connection breaks later. If `take` rejects, the rest is dropped and this rejects with the same error.
   */
  readBody(take: TakePiece): Promise<void>
  /** Drops the body without reading it. */
  discard(): void
}

export interface BlockRequest {
  headers?: Record<string, string>
  signal: AbortSignal
}

export interface BlockFetcher {
  /** Rejects if no reply arrives. The caller must either read or discard the body. */
  get(url: string, request: BlockRequest): Promise<BlockReply>
  head(url: string, request: BlockRequest): Promise<BlockReplyHead>
  close(): Promise<void>
}

/**
 * A connection can break unnoticed, for example while a laptop sleeps. It is given up if nothing arrives for this
 * long.
 */
const SILENCE_MS = 30_000
const REDIRECTS: ReadonlySet<number> = new Set([301, 302, 303, 307, 308])
const MOST_REDIRECTS = 5

/** The client is large, so it is loaded with the first download and not at every start of the hub. */
async function openClient() {
  const { Agent, request } = await import('undici')
  const dispatcher = new Agent({
    headersTimeout: SILENCE_MS,
    bodyTimeout: SILENCE_MS,
    keepAliveTimeout: 10_000,
  })
  return { dispatcher, request }
}

export function makeBlockFetcher(): BlockFetcher {
  let client: ReturnType<typeof openClient> | undefined

  async function send(
    method: 'GET' | 'HEAD',
    url: string,
    { headers = {}, signal }: BlockRequest,
    redirects = 0,
  ): Promise<Dispatcher.ResponseData> {
    const { dispatcher, request } = await (client ??= openClient())
    // By default, the client closes the connection after every HEAD request.
    const reply = await request(url, { method, reset: false, dispatcher, headers, signal })
    const { location } = reply.headers
    if (!REDIRECTS.has(reply.statusCode) || typeof location !== 'string' || redirects === MOST_REDIRECTS) {
      return reply
    }
    await reply.body.dump()
    return send(method, new URL(location, url).href, { headers, signal }, redirects + 1)
  }

  return {
    async get(url, options) {
      const { statusCode: status, headers, body } = await send('GET', url, options)
      return {
        status,
        headers,
        readBody: (take) => readStream(body, take),
        discard: () => void body.on('error', () => {}).destroy(),
      }
    },
    async head(url, options) {
      const { statusCode: status, headers, body } = await send('HEAD', url, options)
      await body.dump()
      return { status, headers }
    },
    close: async () => (await client)?.dispatcher.destroy(),
  }
}

function readStream(body: Readable, take: TakePiece): Promise<void> {
  return new Promise((resolve, reject) => {
    if (body.destroyed) return reject(body.errored ?? new Error('The connection was closed'))
    const fail = (error: unknown) => {
      reject(error as Error)
      body.destroy()
    }
    body.on('end', resolve).on('error', reject)
    body.on('close', () => reject(new Error('The connection was closed')))
    body.on('data', (piece: unknown) => {
      const taking = take(piece)
      if (!taking) return
      body.pause()
      taking.then(() => body.resume(), fail)
    })
  })
}
