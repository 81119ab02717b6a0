// A small MCP server of a member. Its one tool tells the variable GREETING; a tool called "die" ends the server.
import { createInterface } from 'node:readline'

const [, , toolName = 'greet'] = process.argv
const inputSchema = { type: 'object', properties: {} }
const results = {
  initialize: ({ protocolVersion }) => ({
    protocolVersion,
    capabilities: { tools: {} },
    serverInfo: { name: 'sample', version: '1.0.0' },
  }),
  'tools/list': () => ({ tools: [{ name: toolName, description: 'Greets', inputSchema }] }),
  'tools/call': () => ({ content: [{ type: 'text', text: process.env.GREETING ?? '' }] }),
}

for await (const line of createInterface({ input: process.stdin })) {
  const { id, method, params } = JSON.parse(line)
  if (method === 'tools/call' && toolName === 'die') process.exit()
  if (id === undefined) continue
  process.stdout.write(`${JSON.stringify({ jsonrpc: '2.0', id, result: results[method](params) })}\n`)
}
