/** Keeps the connection to one of the member's servers, and reports its status. */
import type { Tool } from '@modelcontextprotocol/client'

import type { MCPEvent } from '../../../shared/assistant/channels.ts'
import { inTurn } from '../../../shared/core/in-turn.ts'
import type { McpServerSetting } from '../../../shared/frame/settings.ts'
import type { Machine } from '../../frame/hub.ts'
import { assistantLogger } from '../../frame/logs/logs.ts'
import type { McpConnection } from './mcp-client.ts'

const RECONNECT_AFTER_MS = 2000
const RESTART_PAUSE_MS = 1000

type Standing = Pick<MCPEvent, 'status' | 'message'>

export interface ServerLink {
  readonly server: McpServerSetting
  standing(): Standing
  /** Resolves once the server is connected or has failed; `standing` tells which. */
  connect(): Promise<void>
  /** Resolves once the server's program has exited. */
  disconnect(): Promise<void>
  restart(): Promise<void>
  /** Empty if the server can't list its tools. It is then disconnected. */
  listTools(): Promise<Tool[]>
  /** Rejects while the server is not connected, as do the next two. */
  callTool: McpConnection['callTool']
  listResources: McpConnection['listResources']
  readResource: McpConnection['readResource']
}

interface LinkOptions {
  machine: Pick<Machine, 'fetch' | 'clock'>
  tell(standing: Standing): void
}

const messageOf = (error: unknown) => (error instanceof Error ? error.message : 'Unknown connection error')

export function makeServerLink(server: McpServerSetting, { machine, tell }: LinkOptions): ServerLink {
  const { clock, fetch } = machine
  let now: Standing = { status: 'DISCONNECTED', message: '' }
  let connection: McpConnection | null = null
  /** A program must have exited before it is started again. */
  const oneByOne = inTurn()
  /** Aborted by the next disconnect, which also cancels a connection that is still being made. */
  let wanted = new AbortController()
  let stopTimer = () => {}
  let isFirstTry = true

  const log = (step: string, error: unknown) =>
    assistantLogger({ scope: `MCPClient / ${step}`, message: `[${server.name}] ${messageOf(error)}` })

  function become(status: Standing['status'], message = ''): void {
    now = { status, message }
    tell(now)
  }

  async function open({ signal }: AbortController): Promise<void> {
    if (signal.aborted) return
    const mayRetry = isFirstTry
    isFirstTry = false
    try {
      // Imported late, because the library is large and only members with their own servers need it.
      const { connectTo } = await import('./mcp-client.ts')
      connection = await connectTo(server, {
        fetch,
        signal,
        onLost: (error) => !signal.aborted && lose(error),
      })
      if (!signal.aborted) become('CONNECTED')
    } catch (error) {
      log('connect error', error)
      if (signal.aborted) return
      become('ERROR', messageOf(error))
      // When the computer starts, the hub may be up a moment before the member's servers.
      if (mayRetry) stopTimer = clock.after(RECONNECT_AFTER_MS, () => void connect())
    }
  }

  async function connect(): Promise<void> {
    if (now.status === 'CONNECTED' || now.status === 'CONNECTING') return
    if (server.transportType === 'stdio' && server.command === undefined) return
    stopTimer()
    // Not published: pages learn of CONNECTING only when they ask for the status.
    now = { status: 'CONNECTING', message: '' }
    const mine = wanted
    await oneByOne(() => open(mine))
  }

  async function close(): Promise<void> {
    const closed = connection
    connection = null
    await closed?.close().catch((error: unknown) => log('disconnect', error))
  }

  /** Reconnects once. If that fails, the member has to reconnect the server. */
  function lose(error: Error): void {
    log('connection lost', error)
    void oneByOne(close)
    become('RECONNECTING', 'Reconnecting... attempt: 1')
    stopTimer = clock.after(RECONNECT_AFTER_MS, () => {
      become('DISCONNECTED')
      void connect()
    })
  }

  /** Returns false if something else was started before the connection had ended. */
  async function end(status: 'DISCONNECTED' | 'RECONNECTING'): Promise<boolean> {
    stopTimer()
    wanted.abort()
    const mine = (wanted = new AbortController())
    const standing = (now = { status, message: '' })
    await oneByOne(close)
    const isNewest = mine === wanted && now === standing
    if (isNewest) tell(now)
    return isNewest
  }

  function connected(operation: string): McpConnection {
    if (!connection) throw new Error(`${operation}: [${server.name}] Client not connected`)
    return connection
  }

  return {
    server,
    standing: () => now,
    connect,
    async disconnect() {
      await end('DISCONNECTED')
    },
    async restart() {
      if (await end('RECONNECTING')) stopTimer = clock.after(RESTART_PAUSE_MS, () => void connect())
    },
    async listTools() {
      const before = now
      try {
        return (await connection?.listTools()) ?? []
      } catch (error) {
        log('getAllTools', error)
        // After a restart or a lost connection the listing fails too, but the reconnect must go on.
        if (now === before) void end('DISCONNECTED')
        return []
      }
    },
    callTool: async (name, input) => connected('callTool').callTool(name, input),
    listResources: async (...request) => connected('listResources').listResources(...request),
    readResource: async (...request) => connected('readResource').readResource(...request),
  }
}
