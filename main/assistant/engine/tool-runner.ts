/** Lists and runs the tools that the model may use: the hub's own, and those of the member's servers. */
import { isLeft } from '../../../shared/core/result.ts'
import { APIParamCall } from '../../../shared/request/api-param-call.ts'
import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { errorDecoder } from '../../../shared/request/backend-error.ts'
import { loggableFailure } from '../../../shared/request/failures.ts'
import type { Hub } from '../../frame/hub.ts'
import { assistantLogger } from '../../frame/logs/logs.ts'
import { backendAccess, sessionManager } from '../../frame/session/session.ts'
import type { McpServers, ServerTool } from '../mcp/servers.ts'
import { makeHubTools } from '../tools/hub-tools.ts'
import type { AskStudio } from '../tools/tool.ts'
import type { OfferedTool } from './messages-client.ts'
import type { ToolQuestions } from './tool-questions.ts'

export interface ToolRunner {
  list(): Promise<OfferedTool[]>
  /**
   * Never rejects: an error is returned as text, for the model to read. `mayUse` is called before a server's tool runs
   * that may change something.
   */
  run(name: string, input: Record<string, unknown>, mayUse: ToolQuestions['mayUse']): Promise<string>
  /** False for the tools of the member's servers. */
  isOfHub(name: string): boolean
}

/** The service refuses a whole prompt if one tool has another kind of name. */
const OFFERED_NAME = /^[\w-]{1,64}$/

function intoOffered({ tool }: ServerTool): OfferedTool {
  // The service also refuses schemas with alternatives at the top level.
  const { anyOf: _any, oneOf: _one, allOf: _all, ...schema } = tool.inputSchema
  return {
    name: tool.name,
    input_schema: schema as OfferedTool['input_schema'],
    ...(tool.description && { description: tool.description }),
  }
}

function makeAskStudio(hub: Hub): AskStudio {
  const { clock } = hub.machine
  // Requests have a time limit, because the answer waits for its tools.
  const access = APIAsyncParam.withAnswerLimit(hub.use(backendAccess), { clock })
  return async (operation, argument) => {
    const answer = await APIParamCall.callWithRetry(access, operation, argument, clock)
    if (!isLeft(answer)) return answer.right
    const error = loggableFailure(answer.left)
    assistantLogger({ scope: 'tools / studio', message: { error } })
    throw new Error(errorDecoder(answer.left.load.data?.detail))
  }
}

export function makeToolRunner(hub: Hub, servers: McpServers): ToolRunner {
  const hubTools = makeHubTools(servers)
  const ask = makeAskStudio(hub)

  async function runOwn(name: string, input: Record<string, unknown>): Promise<string | null> {
    const tool = hubTools.find((own) => own.name === name)
    const session = await hub.use(sessionManager).safeGetSession()
    if (!tool || !session) return null
    const now = new Date(hub.machine.clock.now())
    try {
      return JSON.stringify(await tool.run({ ask, namespace: session.namespace, input, hub, now }))
    } catch (error) {
      assistantLogger({ scope: 'executeToolCall / internalTools', message: { name, error } })
      return null
    }
  }

  const runOfServer: ToolRunner['run'] = async (name, input, mayUse) => {
    const allTools = await servers.listTools()
    const found = allTools.filter(({ tool }) => tool.name === name)
    const [only] = found
    if (!only) {
      const names = allTools.map(({ tool }) => tool.name)
      assistantLogger({ scope: 'executeToolCall / mcpTools', message: { notFound: name, names } })
      return `Tool not found: ${name}`
    }
    // Several servers offer this tool, so it is unclear which one is meant.
    if (found.length > 1) return ''
    const { link, tool } = only
    const isAllowed =
      tool.annotations?.readOnlyHint === true || (await mayUse({ server: link.server, tool: name, input }))
    if (!isAllowed) return `The user does not allow the tool ${name}, so it was not used. Answer without it.`
    return JSON.stringify(await link.callTool(name, input))
  }

  return {
    isOfHub: (name) => hubTools.some((tool) => tool.name === name),
    async list() {
      const own = hubTools.map(({ name, description, input_schema }) => ({ name, description, input_schema }))
      const others = (await servers.listTools()).map(intoOffered)
      const all = [...own, ...others.filter(({ name }) => OFFERED_NAME.test(name))]
      // The service refuses a list with a duplicate name.
      return [...Map.groupBy(all, ({ name }) => name).values()].map(([first]) => first!)
    },
    async run(name, input, mayUse) {
      try {
        return (await runOwn(name, input)) ?? (await runOfServer(name, input, mayUse))
      } catch (error) {
        assistantLogger({ scope: 'executeToolCall / catchError', message: { name, error } })
        return ''
      }
    },
  }
}
