/** A small MCP server over HTTP. It rejects requests without its key. */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { json } from 'node:stream/consumers'

interface Asked {
  id?: number
  method: string
  params: { protocolVersion: string; arguments: { name: string } }
}

const results: Partial<Record<string, (params: Asked['params']) => object>> = {
  initialize: ({ protocolVersion }) => ({
    protocolVersion,
    capabilities: { tools: {} },
    serverInfo: { name: 'sample', version: '1.0.0' },
  }),
  'tools/list': () => ({ tools: [{ name: 'greet', inputSchema: { type: 'object' } }] }),
  'tools/call': ({ arguments: { name } }) => ({ content: [{ type: 'text', text: `Ahoy ${name}` }] }),
}

export async function startWebServer() {
  const asked: string[] = []
  const streams: ServerResponse[] = []
  const server = createServer(async (request, response) => {
    if (request.headers['x-key'] !== 'open') return response.writeHead(401).end()
    if (request.method === 'GET') {
      streams.push(response.writeHead(200, { 'content-type': 'text/event-stream' }))
      return response.flushHeaders()
    }
    if (request.method !== 'POST') return response.writeHead(405).end()
    const { id, method, params } = (await json(request)) as Asked
    asked.push(method)
    const result = results[method]?.(params)
    if (!result) return response.writeHead(202).end()
    return response
      .writeHead(200, { 'content-type': 'application/json' })
      .end(JSON.stringify({ jsonrpc: '2.0', id, result }))
  })
  await once(server.listen(0, '127.0.0.1'), 'listening')
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}/mcp`,
    count: (method: string) => asked.filter((one) => one === method).length,
    /** Closes the open streams, as an impatient proxy would do. */
    cutStreams: () => streams.splice(0).forEach((stream) => stream.destroy()),
    async stop() {
      server.closeAllConnections()
      await new Promise((resolve) => void server.close(resolve))
    },
  }
}
