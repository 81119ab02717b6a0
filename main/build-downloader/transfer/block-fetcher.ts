/** The HTTP client of the block transfers. Another one, such as the shell's own, can take its place. */
import type { Readable } from 'node:stream'

import { Agent, interceptors, request } from 'undici'

export interface BlockReplyHead {
  status: number
  headers: Record<string, string | string[] | undefined>
}

/** Takes a piece of a body. Nothing more comes before the promise that it may return has settled. */
export type TakePiece = (piece: unknown) => Promise<void> | undefined

export interface BlockReply extends BlockReplyHead {
  /**
   * Resolves when the body is complete. Each piece is handed on as soon as it arrives, so that of a body that is
   * cut off everything counts that came before. Ends early, like the body itself, when `take` rejects.
   */
  readBody(take: TakePiece): Promise<void>
}

export interface BlockRequest {
  headers?: Record<string, string>
  signal: AbortSignal
}

export interface BlockFetcher {
  /** Rejects when no reply arrives. Whoever does not read the body to its end aborts the signal. */
  get(url: string, request: BlockRequest): Promise<BlockReply>
  head(url: string, request: BlockRequest): Promise<BlockReplyHead>
  close(): Promise<void>
}

/** A connection that was cut without a word, as when a laptop slept, is given up after this time. */
const SILENCE_MS = 30_000
const MOST_REDIRECTS = 5

export function makeBlockFetcher(): BlockFetcher {
  const agent = new Agent({ headersTimeout: SILENCE_MS, bodyTimeout: SILENCE_MS, keepAliveTimeout: 10_000 })
  const dispatcher = agent.compose(interceptors.redirect({ maxRedirections: MOST_REDIRECTS }))
  return {
    async get(url, { headers = {}, signal }) {
      const reply = await request(url, { dispatcher, headers, signal })
      return {
        status: reply.statusCode,
        headers: reply.headers,
        readBody: (take) => readStream(reply.body, take),
      }
    },
    async head(url, { headers = {}, signal }) {
      // Without `reset` the client would give up the connection after every such request.
      const reply = await request(url, { method: 'HEAD', reset: false, dispatcher, headers, signal })
      await reply.body.dump()
      return { status: reply.statusCode, headers: reply.headers }
    },
    close: () => agent.destroy(),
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
