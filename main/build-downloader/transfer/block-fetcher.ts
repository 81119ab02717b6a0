/** The HTTP client of the block transfers. Another one, such as the shell's own, can take its place. */
import { Agent, interceptors, request } from 'undici'

export interface BlockReplyHead {
  status: number
  headers: Record<string, string | string[] | undefined>
}

export interface BlockReply extends BlockReplyHead {
  /** Pieces that are texts instead of bytes are refused by the transfer. */
  body: AsyncIterable<unknown>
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
      return { status: reply.statusCode, headers: reply.headers, body: reply.body }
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
