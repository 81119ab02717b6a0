import type { ChannelTable } from '../../../shared/bridge/channels.ts'
import type { BridgeOperations } from '../../../shared/bridge/client.ts'
import { makeIpcBridgeClientEndpoint } from './bridge.ts'

/**
 * One operation for each endpoint of a table. Each takes exactly one argument: null when it needs none.
 * Pages outside the hub, such as the gallery, may hold them, but every call fails there.
 */
export function makeBridgeOperations<Table extends ChannelTable>(table: Table): BridgeOperations<Table> {
  const operations = Object.entries(table).flatMap(([key, channel]) =>
    channel.kind === 'endpoint'
      ? [[key, async (argument: unknown) => makeIpcBridgeClientEndpoint(channel)(argument)]]
      : [],
  )
  return Object.fromEntries(operations) as BridgeOperations<Table>
}
