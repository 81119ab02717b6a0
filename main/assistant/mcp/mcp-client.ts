/** The connection to one of the member's MCP servers. */
import { Client, SdkHttpError, StreamableHTTPClientTransport } from '@modelcontextprotocol/client'
import type { Tool, Transport } from '@modelcontextprotocol/client'
import { StdioClientTransport } from '@modelcontextprotocol/client/stdio'

import { sleep, systemClock } from '../../../shared/core/clock.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import type { McpServer } from '../../../shared/frame/settings.ts'
import { endProcessTree } from '../../processes/end-process-tree.ts'

/** How long a server may take to name its tools, which every prompt waits for. */
const LIST_PATIENCE_MS = 3000

/** A key often ends with "=", so only the first one of a line parts its name from its value. */
function readVariables(envVars = ''): Record<string, string> {
  const lines = envVars.split(/\r\n|\r|\n/).filter((line) => line.trim() !== '' && line.includes('='))
  const partOf = (line: string) => [line.slice(0, line.indexOf('=')), line.slice(line.indexOf('=') + 1)]
  return Object.fromEntries(lines.map(partOf)) as Record<string, string>
}

function makeTransport(server: McpServer, fetch: typeof globalThis.fetch): Transport {
  const { name, command, cwd, serverUrl, headers = [] } = server
  if (server.transportType === 'stdio') {
    if (!command) throw new Error(`[${name}] Command cannot be empty`)
    // Besides these variables the program gets the few that any program needs, and none of the hub's own.
    return new StdioClientTransport({
      command,
      args: server.arguments ? server.arguments.split(' ') : [],
      env: readVariables(server.envVars),
      stderr: 'ignore',
      ...(cwd && { cwd }),
    })
  }
  if (!serverUrl) throw new Error(`[${name}] Server URL cannot be empty`)
  const address = new URL(serverUrl)
  // `fetch` refuses it too, but with a message that repeats the whole address.
  if (address.username || address.password) {
    throw new Error(`[${name}] The server's address can't hold a name or password. Send them in a header.`)
  }
  return new StreamableHTTPClientTransport(address, {
    fetch,
    requestInit: { headers: Object.fromEntries(headers.map(({ key, value }) => [key, value])) },
  })
}

/** Shorter than the patience of the library, which would then end the program alone. */
const END_PATIENCE_MS = 1500

/**
 * Some go on when their input ends. Windows starts many by a batch file, and would leave the server itself running when
 * only that is ended.
 */
async function closeWithAll({ pid }: { pid: number | null }, close: () => Promise<void>): Promise<void> {
  const closed = close()
  const patience = new AbortController()
  const isHeedless = await Promise.race([
    closed.then(() => false),
    sleep(END_PATIENCE_MS, systemClock, patience.signal).then(() => true),
  ])
  patience.abort()
  if (isHeedless && pid !== null) await endProcessTree(pid, process.platform as NodePlatform)
  await closed
}

/** A server program may take four seconds to exit. Later calls of `close` wait for the first one. */
function closeOnce(transport: Transport): Transport {
  const close = transport.close.bind(transport)
  let closing: Promise<void> | undefined
  transport.close = () =>
    (closing ??= transport instanceof StdioClientTransport ? closeWithAll(transport, close) : close())
  return transport
}

/** What the library says names neither the status of a refusal nor why a server can't be reached. */
function explain(error: unknown): unknown {
  if (error instanceof SdkHttpError) {
    return new Error(`The server answered ${error.status} ${error.statusText ?? ''}`.trim(), { cause: error })
  }
  const reason = error instanceof TypeError ? error.cause : null
  return reason instanceof Error
    ? new Error(`The server can't be reached: ${reason.message}`, { cause: error })
    : error
}

export type McpConnection = Pick<Client, 'listResources' | 'readResource' | 'close'> & {
  listTools(): Promise<Tool[]>
  callTool(name: string, input: Record<string, unknown>): Promise<unknown>
}

interface ConnectOptions {
  fetch: typeof globalThis.fetch
  /** Ends a connection that is still being made. */
  signal: AbortSignal
  /** Not called for a close that was asked for. */
  onLost(error: Error): void
}

/** Rejects when the server can't be reached, or can't name its tools. */
export async function connectTo(
  server: McpServer,
  { fetch, signal, onLost }: ConnectOptions,
): Promise<McpConnection> {
  const client = new Client({ name: 'mcp-client-cli', version: '1.0.0' })
  const listTools = async () =>
    (await client.listTools(undefined, { timeout: LIST_PATIENCE_MS, signal })).tools
  const transport = closeOnce(makeTransport(server, fetch))
  try {
    await client.connect(transport, { signal })
    await listTools()
  } catch (error) {
    await transport.close()
    throw explain(error)
  }
  const lose = (error: Error) => {
    client.onclose = client.onerror = undefined
    onLost(error)
  }
  client.onclose = () => lose(new Error('Connection closed unexpectedly'))
  let isChecking = false
  async function check(error: Error): Promise<void> {
    if (isChecking) return
    isChecking = true
    await listTools().catch(() => client.onerror && lose(error))
    isChecking = false
  }
  // The client mends much of what it reports itself, such as a stream that a proxy has cut, so the server is asked whether
  // it still answers. The end of a program is told by `onclose`, and many only write their log between their answers.
  if (server.transportType !== 'stdio') client.onerror = (error) => void check(error)
  return {
    listTools,
    callTool: (name, input) => client.callTool({ name, arguments: input }),
    listResources: client.listResources.bind(client),
    readResource: client.readResource.bind(client),
    async close() {
      client.onclose = client.onerror = undefined
      await transport.close()
    },
  }
}
