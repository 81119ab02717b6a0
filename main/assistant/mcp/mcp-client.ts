/** The connection to one of the member's MCP servers. */
import { Client, SdkHttpError, StreamableHTTPClientTransport } from '@modelcontextprotocol/client'
import type { Tool, Transport } from '@modelcontextprotocol/client'
import { StdioClientTransport } from '@modelcontextprotocol/client/stdio'

import { waitAtMost } from '../../../shared/core/clock.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import type { McpServerSetting } from '../../../shared/frame/settings.ts'
import { endProcessTree } from '../../processes/end-process-tree.ts'

/** The time limit for listing a server's tools. Every prompt waits for this list. */
const LIST_PATIENCE_MS = 3000

/** Splits each line at the first "=" only, since a key often ends with "=". */
function readVariables(envVars = ''): Record<string, string> {
  const lines = envVars.split(/\r\n|\r|\n/).filter((line) => line.trim() !== '' && line.includes('='))
  const partOf = (line: string) => [line.slice(0, line.indexOf('=')), line.slice(line.indexOf('=') + 1)]
  return Object.fromEntries(lines.map(partOf)) as Record<string, string>
}

function makeTransport(server: McpServerSetting, fetch: typeof globalThis.fetch): Transport {
  const { name, command, cwd, serverUrl, headers = [] } = server
  if (server.transportType === 'stdio') {
    if (!command) throw new Error(`[${name}] Command cannot be empty`)
    // The program gets these variables and the few that any program needs, but none of the hub's own.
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
  // `fetch` refuses such an address too, but its message repeats the password.
  if (address.username || address.password) {
    throw new Error(`[${name}] The server's address can't hold a name or password. Send them in a header.`)
  }
  return new StreamableHTTPClientTransport(address, {
    fetch,
    requestInit: { headers: Object.fromEntries(headers.map(({ key, value }) => [key, value])) },
  })
}

/** Shorter than the library's own time limit, after which it would kill only the program itself. */
const END_PATIENCE_MS = 1500

/**
 * Closes the transport, and kills the program with all its children if it doesn't exit in time. Some servers ignore
 * the end of their input. On Windows a batch file often starts the server, which would survive if only the batch file
 * were killed.
 */
async function closeWithAll({ pid }: { pid: number | null }, close: () => Promise<void>): Promise<void> {
  const closed = close()
  const hasEnded = await waitAtMost(END_PATIENCE_MS, closed)
  if (!hasEnded && pid !== null) await endProcessTree(pid, process.platform as NodePlatform)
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

/** Adds what the library's messages leave out: the status of a refusal, or why a server can't be reached. */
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
  /** Cancels a connection that is still being made. */
  signal: AbortSignal
  /** Not called after `close`. */
  onLost(error: Error): void
}

/** Rejects if the server can't be reached or can't list its tools. */
export async function connectTo(
  server: McpServerSetting,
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
  // The client recovers from many of the errors that it reports, such as a stream that a proxy has cut. So we ask the
  // server whether it still answers. Programs need no such check: `onclose` reports their end, and many errors are
  // only log lines between their answers.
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
