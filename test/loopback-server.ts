import { createServer } from 'node:http'
import type { IncomingHttpHeaders } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'

export interface Received {
  method: string
  /** The path with the query. */
  path: string
  headers: IncomingHttpHeaders
  body: string
}

export interface LoopbackReply {
  status?: number
  headers?: Record<string, string>
  /** A string is sent as it is, everything else as JSON. */
  body?: unknown
  /** Breaks the connection after a part of the body. */
  isCutOff?: true
}

export interface LoopbackServer {
  url: string
  requests: Received[]
  close(): Promise<void>
}

/**
 * A server on this machine that replies with `answer` and records all requests. If `answer` returns null, it breaks
 * the connection.
 */
export async function startLoopbackServer(
  answer: (request: Received) => LoopbackReply | null | Promise<LoopbackReply | null>,
): Promise<LoopbackServer> {
  const requests: Received[] = []
  const server = createServer(async (incoming, response) => {
    const { method = '', url = '', headers } = incoming
    const request = { method, path: url, headers, body: await text(incoming) }
    requests.push(request)
    const given = await answer(request)
    if (!given) return response.destroy()
    const { status = 200, body = '' } = given
    const sent = typeof body === 'string' ? body : JSON.stringify(body)
    response.writeHead(status, given.headers)
    if (given.isCutOff) response.write(sent, () => response.destroy())
    else response.end(sent)
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    requests,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve())
        server.closeAllConnections()
      }),
  }
}
