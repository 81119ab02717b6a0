/** The member's MCP servers, by id, in the order in which they were added. */
import type { Tool } from '@modelcontextprotocol/client'

import type { MCPEvent } from '../../../shared/assistant/channels.ts'
import type { McpServerSetting } from '../../../shared/frame/settings.ts'
import type { Machine } from '../../frame/hub.ts'
import { makeServerLink } from './server-link.ts'
import type { ServerLink } from './server-link.ts'

export interface ServerTool {
  link: ServerLink
  tool: Tool
}

export interface McpServers {
  /** Throws if the id is already in use. */
  add(server: McpServerSetting): void
  /** Throws for an unknown id. */
  find(id: string): ServerLink
  statusOf(id: string): MCPEvent
  remove(id: string): Promise<void>
  removeAll(): Promise<void>
  connectAll(): Promise<void>
  disconnectAll(): Promise<void>
  listTools(): Promise<ServerTool[]>
  /**
   * The servers by id, for the model to read. Leaves out possible secrets, such as the values of variables and
   * headers.
   */
  getStatusSummary(): Record<string, unknown>
}

interface ServersOptions {
  machine: Pick<Machine, 'fetch' | 'clock'>
  tell(event: MCPEvent): void
}

export function makeMcpServers({ machine, tell }: ServersOptions): McpServers {
  const links = new Map<string, ServerLink>()
  /** Programs may still be exiting after their servers were removed. */
  let removing: Promise<unknown> = Promise.resolve()

  function find(id: string): ServerLink {
    const link = links.get(id)
    if (!link) throw new Error(`Client with id "${id}" not found`)
    return link
  }
  const all = async <T>(work: (link: ServerLink) => Promise<T>) => Promise.all([...links.values()].map(work))

  return {
    find,
    add(server) {
      if (links.has(server.id)) throw new Error(`Client with id "${server.id}" already exists`)
      const link = makeServerLink(server, {
        machine,
        tell: (standing) => tell({ mcp_server_id: server.id, ...standing }),
      })
      links.set(server.id, link)
    },
    statusOf: (id) => ({ mcp_server_id: id, ...find(id).standing() }),
    async remove(id) {
      await find(id).disconnect()
      links.delete(id)
    },
    async removeAll() {
      const removed = [...links.values()]
      links.clear()
      const ended = Promise.all(removed.map((link) => link.disconnect()))
      removing = Promise.allSettled([removing, ended])
      await ended
    },
    async connectAll() {
      await all((link) => link.connect())
    },
    async disconnectAll() {
      await Promise.all([removing, all((link) => link.disconnect())])
    },
    async listTools() {
      const lists = await all(async (link) => (await link.listTools()).map((tool) => ({ link, tool })))
      return lists.flat()
    },
    getStatusSummary: () =>
      Object.fromEntries(
        [...links].map(([id, { server, standing }]) => {
          const { envVars: _values, arguments: _secrets, serverUrl, headers = [], ...rest } = server
          const host = URL.parse(serverUrl ?? '')?.host
          const config = { ...rest, ...(host && { host }), headers: headers.map(({ key }) => ({ key })) }
          return [id, { name: server.name, status: standing().status, config }]
        }),
      ),
  }
}
