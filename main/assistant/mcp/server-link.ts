/** Keeps the hub joined to one server of the member, and tells how that stands. */
import type { Tool } from '@modelcontextprotocol/client'

import type { MCPEvent } from '../../../shared/assistant/channels.ts'
import type { McpServer } from '../../../shared/frame/settings.ts'
import type { Machine } from '../../frame/hub.ts'
import { assistantLogger } from '../../frame/logs/logs.ts'
import type { McpConnection } from './mcp-client.ts'

const MOST_RECONNECTS = 3
const RECONNECT_AFTER_MS = 2000
const RESTART_PAUSE_MS = 1000

type Standing = Pick<MCPEvent, 'status' | 'message'>

export interface ServerLink {
  readonly server: McpServer
  standing(): Standing
  /** Settles once it is connected or has failed; `standing` knows which. */
  connect(): Promise<void>
  disconnect(): Promise<void>
  restart(): Promise<void>
  /** None from a server that can't tell them, which also ends its connection. */
  listTools(): Promise<Tool[]>
  callTool(name: string, input: Record<string, unknown>): Promise<unknown>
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
  let reconnects = 0
  let stopTimer = () => {}
  /** Whatever began before the newest order is outdated, and closes what it has opened. */
  let newestOrder = 0

  const log = (step: string, error: unknown) =>
    assistantLogger({ scope: `MCPClient / ${step}`, message: `[${server.name}] ${messageOf(error)}` })

  function become(status: Standing['status'], message = ''): void {
    now = { status, message }
    tell(now)
  }

  async function open(order: number): Promise<void> {
    try {
      // Large, and only members with servers of their own need it.
      const { connectTo } = await import('./mcp-client.ts')
      const made = await connectTo(server, { fetch, onLost: (error) => order === newestOrder && lose(error) })
      if (order !== newestOrder) return await made.close()
      connection = made
      reconnects = 0
      become('CONNECTED')
    } catch (error) {
      log('connect error', error)
      if (order === newestOrder) become('ERROR', messageOf(error))
    }
  }

  async function connect(): Promise<void> {
    if (now.status === 'CONNECTED' || now.status === 'CONNECTING') return
    if (server.transportType === 'stdio' && server.command === undefined) return
    stopTimer()
    // Pages are not told of a connection that is only being made; whoever asks learns it.
    now = { status: 'CONNECTING', message: '' }
    await open(++newestOrder)
  }

  async function close(): Promise<void> {
    const closed = connection
    connection = null
    await closed?.close().catch((error: unknown) => log('disconnect', error))
  }

  /** Another try that fails leaves the server to the member. */
  function lose(error: Error): void {
    log('connection lost', error)
    void close()
    if (reconnects === MOST_RECONNECTS) return become('ERROR', error.message)
    reconnects += 1
    become('RECONNECTING', `Reconnecting... attempt: ${reconnects}`)
    stopTimer = clock.after(RECONNECT_AFTER_MS * reconnects, () => {
      become('DISCONNECTED')
      void connect()
    })
  }

  async function end(status: 'DISCONNECTED' | 'RECONNECTING'): Promise<boolean> {
    stopTimer()
    const order = ++newestOrder
    await close()
    const isNewest = order === newestOrder
    if (isNewest) become(status)
    return isNewest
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
      try {
        return (await connection?.listTools()) ?? []
      } catch (error) {
        log('getAllTools', error)
        void end('DISCONNECTED')
        return []
      }
    },
    async callTool(name, input) {
      if (!connection) throw new Error(`callTool: [${server.name}] Client not connected`)
      return connection.callTool(name, input)
    },
  }
}
