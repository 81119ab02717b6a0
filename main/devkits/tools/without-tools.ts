import type { ChannelTable } from '../../../shared/bridge/channels.ts'
import type { MainBridge } from '../../bridge/bridge.ts'

/** Returns null for all requests of a platform whose tools are missing. */
export function bindWithoutTools(bridge: MainBridge, tables: readonly ChannelTable[]): void {
  for (const channel of tables.flatMap((table) => Object.values(table))) {
    if (channel.kind === 'endpoint') bridge.makeIpcBridgeServerEndpoint(channel, () => null)
  }
}
