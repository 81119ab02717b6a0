/** What the page asks of the assistant in the main process. */
import { channelTable, endpoint, publication } from '../bridge/channels.ts'
import { nameOf, optional, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'
import { McpServerCodec } from '../frame/settings.ts'

export const ConnectionStatus = Enum('DISCONNECTED', 'CONNECTING', 'CONNECTED', 'ERROR', 'RECONNECTING')

/** How the assistant stands with one of the member's MCP servers. */
export const MCPEventCodec = record(
  { mcp_server_id: text, status: nameOf(ConnectionStatus), message: optional(text) },
  'MCPEvent',
)
export type MCPEvent = TypeOf<typeof MCPEventCodec>

export const aiChannel = channelTable(
  { root: '/module/ai', requests: '' },
  {
    /** Answers once the stored conversation is gone. */
    clearChatHistory: endpoint(),

    // The member's MCP servers. Only registered ones can be connected, and each only once.
    addMCPServer: endpoint(McpServerCodec),
    connectMCPServer: endpoint(McpServerCodec),
    disconnectMCPServer: endpoint(McpServerCodec),
    reconnectMCPServer: endpoint(McpServerCodec),
    removeMCPServer: endpoint(text),
    getMCPServerStatus: endpoint(McpServerCodec, MCPEventCodec),
    onMCPServerEvent: publication(MCPEventCodec),
  },
)
