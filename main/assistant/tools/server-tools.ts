/** Tools that describe the member's own MCP servers. The tools of those servers are offered separately. */
import type { McpServers } from '../mcp/servers.ts'
import { hubTool } from './tool.ts'
import type { HubTool } from './tool.ts'

export const makeServerTools = (servers: McpServers): HubTool[] => [
  hubTool({
    name: 'get_mcp_server_summary',
    description: 'Get MCP servers summary',
    properties: {},
    required: [],
    run: () => servers.getStatusSummary(),
  }),
  hubTool({
    name: 'get_mcp_server_available_tools',
    description: "Get All active MCP servers and it's available tools",
    properties: {},
    required: [],
    run: async () =>
      (await servers.listTools()).map(({ link: { server }, tool }) => ({
        clientId: server.id,
        clientName: server.name,
        tool,
      })),
  }),
]
