import type { Hub } from '../../frame/hub.ts'
import type { McpServers } from '../mcp/servers.ts'
import { getAllCrashIssueList } from './crash-tools.ts'
import type { HubTool } from './tool.ts'

const NO_INPUT = { type: 'object' as const, properties: {}, required: [] }

const getAppVersion = ({ appVars: { vars } }: Hub): HubTool => ({
  name: 'get_app_version',
  description: 'Get the current version, and Product Name of Kelvo Hub',
  input_schema: NO_INPUT,
  run: () => ({ version: vars.APP_VERSION, productName: vars.PRODUCT_NAME }),
})

const serverTools = (servers: McpServers): HubTool[] => [
  {
    name: 'get_mcp_server_summary',
    description: 'Get MCP servers summary',
    input_schema: NO_INPUT,
    run: () => servers.describe(),
  },
  {
    name: 'get_mcp_server_available_tools',
    description: "Get All active MCP servers and it's available tools",
    input_schema: NO_INPUT,
    run: async () =>
      (await servers.listTools()).map(({ link: { server }, tool }) => ({
        clientId: server.id,
        clientName: server.name,
        tool,
      })),
  },
]

/** In the order in which the model reads them. */
export const makeHubTools = (hub: Hub, servers: McpServers): readonly HubTool[] => [
  getAllCrashIssueList,
  getAppVersion(hub),
  ...serverTools(servers),
]
