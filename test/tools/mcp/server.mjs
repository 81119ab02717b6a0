// A small MCP server of a member. Its one tool tells the variable GREETING; other names stand for other natures:
// "die" ends the server when it is called, "hang" never answers a call, "stall" tells its tools only once, "mute" never
// answers at all, "choose" takes one of two inputs, "filter" takes one whose name no model can read, "look" says that it
// only reads, "log" writes a line for each request and tells how many there were, and "stay" goes on when its input ends.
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
