// A small MCP server for tests. Its only tool returns the variable GREETING. The tool's name changes the server's
// behaviour: "die" exits when the tool is called, "hang" never answers a call, "stall" lists its tools only once,
// "mute" never answers at all, "choose" accepts one of two inputs, "filter" has a property with a name that the model
// rejects, "look" is marked as read-only, "log" writes a line for each request and returns their number, and "stay"
// keeps running when its input ends.
import { writeFileSync } from 'node:fs'
import { createInterface } from 'node:readline'

const [, , toolName = 'greet', pidFile] = process.argv
if (pidFile) writeFileSync(pidFile, String(process.pid))
const inputSchema = {
  type: 'object',
  properties: toolName === 'filter' ? { $filter: { type: 'string' } } : {},
  ...(toolName === 'choose' && { anyOf: [{}, {}] }),
}
const annotations = { readOnlyHint: toolName === 'look' }
const greeting = process.env.GREETING ?? ''
const results = {
  initialize: ({ protocolVersion }) => ({
    protocolVersion,
    capabilities: { tools: {} },
    serverInfo: { name: 'sample', version: '1.0.0' },
  }),
  'tools/list': () => ({ tools: [{ name: toolName, description: 'Greets', inputSchema, annotations }] }),
  'tools/call': () => ({
    content: [{ type: 'text', text: toolName === 'log' ? `${requests} requests` : greeting }],
  }),
}

const isSilent = {
  mute: () => true,
  hang: (method) => method === 'tools/call',
  stall: (method) => method === 'tools/list' && lists++ > 0,
}
let lists = 0
let requests = 0

for await (const line of createInterface({ input: process.stdin })) {
  const { id, method, params } = JSON.parse(line)
  requests += 1
  if (toolName === 'log') process.stdout.write(`${JSON.stringify({ level: 'info', method })}\n`)
  if (method === 'tools/call' && toolName === 'die') process.exit()
  if (id === undefined || isSilent[toolName]?.(method)) continue
  process.stdout.write(`${JSON.stringify({ jsonrpc: '2.0', id, result: results[method](params) })}\n`)
}
if (toolName === 'stay') setInterval(() => {}, 1000)
