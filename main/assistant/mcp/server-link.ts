/** Keeps the hub joined to one server of the member, and tells how that stands. */
import type { Tool } from '@modelcontextprotocol/client'

import type { MCPEvent } from '../../../shared/assistant/channels.ts'
import { inTurn } from '../../../shared/core/in-turn.ts'
import type { McpServer } from '../../../shared/frame/settings.ts'
import type { Machine } from '../../frame/hub.ts'
import { assistantLogger } from '../../frame/logs/logs.ts'
import type { McpConnection } from './mcp-client.ts'

const RECONNECT_AFTER_MS = 2000
const RESTART_PAUSE_MS = 1000

type Standing = Pick<MCPEvent, 'status' | 'message'>

export interface ServerLink {
  readonly server: McpServer
  standing(): Standing
  /** Settles once it is connected or has failed; `standing` knows which. */
  connect(): Promise<void>
  /** Settles once the server's program has ended. */
  disconnect(): Promise<void>
  restart(): Promise<void>
  /** None from a server that can't tell them, which also ends its connection. */
  listTools(): Promise<Tool[]>
  /** Fails, as the next two do, while the server is not connected. */
  callTool: McpConnection['callTool']
  listResources: McpConnection['listResources']
  readResource: McpConnection['readResource']
}

interface LinkOptions {
  machine: Pick<Machine, 'fetch' | 'clock'>
  tell(standing: Standing): void
}

const messageOf = (error: unknown) => (error instanceof Error ? error.message : 'Unknown connection error')

export function makeServerLink(server: McpServer, { machine, tell }: LinkOptions): ServerLink {
  const { clock, fetch } = machine
  let now: Standing = { status: 'DISCONNECTED', message: '' }
  let connection: McpConnection | null = null
  /** A program is only started again once it has ended. */
  const oneByOne = inTurn()
  /** The next disconnect also ends what is still being connected. */
  let wanted = new AbortController()
  let stopTimer = () => {}

  const log = (step: string, error: unknown) =>
    assistantLogger({ scope: `MCPClient / ${step}`, message: `[${server.name}] ${messageOf(error)}` })

  function become(status: Standing['status'], message = ''): void {
    now = { status, message }
    tell(now)
  }

  async function open({ signal }: AbortController): Promise<void> {
    if (signal.aborted) return
    try {
      // Large, and only members with servers of their own need it.
      const { connectTo } = await import('./mcp-client.ts')
      connection = await connectTo(server, {
        fetch,
        signal,
        onLost: (error) => !signal.aborted && lose(error),
      })
      if (!signal.aborted) become('CONNECTED')
    } catch (error) {
      log('connect error', error)
      if (!signal.aborted) become('ERROR', messageOf(error))
    }
  }

  async function connect(): Promise<void> {
    if (now.status === 'CONNECTED' || now.status === 'CONNECTING') return
    if (server.transportType === 'stdio' && server.command === undefined) return
    stopTimer()
    // Pages are not told of a connection that is only being made; whoever asks learns it.
    now = { status: 'CONNECTING', message: '' }
    const mine = wanted
    await oneByOne(() => open(mine))
  }

  async function close(): Promise<void> {
    const closed = connection
    connection = null
    await closed?.close().catch((error: unknown) => log('disconnect', error))
  }

  /** Another try that fails leaves the server to the member. */
  function lose(error: Error): void {
    log('connection lost', error)
    void oneByOne(close)
    become('RECONNECTING', 'Reconnecting... attempt: 1')
    stopTimer = clock.after(RECONNECT_AFTER_MS, () => {
      become('DISCONNECTED')
      void connect()
    })
  }

  /** Gives whether nobody has wanted anything else meanwhile. */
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
        // A restart or a lost connection ends the listing too, and has to go on.
        if (now === before) void end('DISCONNECTED')
        return []
      }
    },
    callTool: async (name, input) => connected('callTool').callTool(name, input),
    listResources: async (...request) => connected('listResources').listResources(...request),
    readResource: async (...request) => connected('readResource').readResource(...request),
  }
}
