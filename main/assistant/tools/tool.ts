/** What the model may call in the hub itself. */
import type { APIAsyncParam } from '../../../shared/request/api-param.ts'
import type { OfferedTool } from '../engine/messages-client.ts'

export interface ToolCall {
  apiParam: APIAsyncParam
  namespace: string
  /** As the model has sent it, checked by nobody. */
  input: Record<string, unknown>
  now: Date
}

export interface HubTool extends OfferedTool {
  /** What it gives goes to the model as JSON. */
  run(call: ToolCall): unknown
}
