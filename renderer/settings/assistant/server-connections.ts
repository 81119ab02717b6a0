/** Connects and disconnects the assistant's servers as the member changes their list. */
import { useEffect, useState } from 'react'

import type { MCPEvent } from '../../../shared/assistant/channels.ts'
import { inTurn } from '../../../shared/core/in-turn.ts'
import type { McpServerSetting } from '../../../shared/frame/settings.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { AIRendererIPC } from '../../foundation/proxies/proxies.ts'

const assistant = AIRendererIPC.common

/** In order, because a server that is switched off and on must be removed before it is added again. */
const oneByOne = inTurn()

async function register(server: McpServerSetting): Promise<void> {
  await assistant.addMCPServer(server)
  await assistant.connectMCPServer(server)
}

async function forget(server: McpServerSetting): Promise<void> {
  await assistant.disconnectMCPServer(server)
  await assistant.removeMCPServer(server.id)
}

/** Nothing awaits this call: the server's row shows its status, and errors go to the log. */
function quietly(
  work: string,
  server: McpServerSetting,
  run: (server: McpServerSetting) => Promise<unknown>,
): void {
  void oneByOne(() => run(server).catch(reportTo(`[assistant] / ${work} ${server.id}`)))
}

export const connectServer = (server: McpServerSetting) => quietly('register/connect', server, register)
export const dropServer = (server: McpServerSetting) => quietly('disconnect/remove', server, forget)
export const restartServer = (server: McpServerSetting) =>
  quietly('restart', server, assistant.reconnectMCPServer)

const DISCONNECTED = { status: 'DISCONNECTED' } as const

/**
 * Returns the status of a server. The assistant only knows servers that are switched on, so all others count as
 * disconnected.
 */
export function useServerStates(servers: readonly McpServerSetting[]) {
  const [states, setStates] = useState<ReadonlyMap<string, MCPEvent>>(new Map())
  useEffect(() => {
    const keep = (event: MCPEvent) => setStates((known) => new Map(known).set(event.mcp_server_id, event))
    // The servers whose requested status is still the newest. A newer event may arrive before the response.
    const awaited = new Set<string>()
    const stop = assistant.onMCPServerEvent((event) => {
      awaited.delete(event.mcp_server_id)
      keep(event)
    })
    for (const server of servers) {
      if (!server.isEnabled) continue
      awaited.add(server.id)
      assistant.getMCPServerStatus(server).then(
        (state) => awaited.has(server.id) && keep(state),
        () => {},
      )
    }
    return () => {
      awaited.clear()
      stop()
    }
  }, [servers])
  return (server: McpServerSetting): Pick<MCPEvent, 'status' | 'message'> =>
    (server.isEnabled && states.get(server.id)) || DISCONNECTED
}
