/** The tools that the model may use: the hub's own, and those of the member's servers. */
import type { Hub } from '../../frame/hub.ts'
import { assistantLogger } from '../../frame/logs/logs.ts'
import { backendAccess, sessionManager } from '../../frame/session/session.ts'
import type { McpServers, ServerTool } from '../mcp/servers.ts'
import { makeHubTools } from '../tools/hub-tools.ts'
import type { OfferedTool } from './messages-client.ts'

export interface ToolRunner {
  list(): Promise<OfferedTool[]>
  /** Never rejects: what has gone wrong is for the model to read. */
  run(name: string, input: Record<string, unknown>): Promise<string>
}

const intoOffered = ({ tool }: ServerTool): OfferedTool => ({
  name: tool.name,
  description: tool.description ?? '',
  input_schema: tool.inputSchema as OfferedTool['input_schema'],
})

export function makeToolRunner(hub: Hub, servers: McpServers): ToolRunner {
  const hubTools = makeHubTools(hub, servers)

  async function runOwn(name: string, input: Record<string, unknown>): Promise<string | null> {
    const tool = hubTools.find((own) => own.name === name)
    const session = await hub.use(sessionManager).safeGetSession()
    if (!tool || !session) return null
    const now = new Date(hub.machine.clock.now())
    try {
      const { namespace } = session
      return JSON.stringify(await tool.run({ apiParam: hub.use(backendAccess), namespace, input, now }))
    } catch (error) {
      assistantLogger({ scope: 'executeToolCall / internalTools', message: { name, error } })
      return null
    }
  }

  async function runOfServer(name: string, input: Record<string, unknown>): Promise<string> {
    const found = (await servers.listTools()).filter(({ tool }) => tool.name === name)
    const [only] = found
    if (!only) return `Tool not found: ${name}`
    // Nobody can say which of several is meant.
    return found.length > 1 ? '' : JSON.stringify(await only.link.callTool(name, input))
  }

  return {
    async list() {
      const own = hubTools.map(({ name, description = '', input_schema }) => ({
        name,
        description,
        input_schema,
      }))
      const all = [...own, ...(await servers.listTools()).map(intoOffered)]
      // The service refuses a list that holds a name twice.
      return [...Map.groupBy(all, ({ name }) => name).values()].map(([first]) => first!)
    },
    async run(name, input) {
      try {
        return (await runOwn(name, input)) ?? (await runOfServer(name, input))
      } catch (error) {
        assistantLogger({ scope: 'executeToolCall / catchError', message: { name, error } })
        return ''
      }
    },
  }
}
