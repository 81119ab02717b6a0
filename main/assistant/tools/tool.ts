/** How a tool is described, both to the model and to the compiler. */
import type { APIParam } from '../../../shared/request/api-param.ts'
import type { BackendOperation, WithoutAPIParam } from '../../../shared/request/api-param-call.ts'
import type { Hub } from '../../frame/hub.ts'
import type { OfferedTool } from '../engine/messages-client.ts'

/** Links the description that the model reads to the type of the value. */
interface Property<Value> {
  readonly type: 'string' | 'boolean' | 'array'
  readonly description: string
  readonly typeOnly?: Value
}
type Properties = Readonly<Record<string, Property<unknown>>>

export const textProperty = (description: string): Property<string> => ({ type: 'string', description })
export const flagProperty = (description: string): Property<boolean> => ({ type: 'boolean', description })
export const numbersProperty = (description: string): Property<number[]> =>
  ({ type: 'array', items: { type: 'number' }, description }) as Property<number[]>
export const oneOfProperty = <const Value extends string>(description: string, ...values: Value[]) =>
  ({ type: 'string', enum: values, description }) as Property<Value>

export const gameProperty = { game_id: textProperty('Game ID') }

/** Nearly all lists of the studio are requested for a period of time. */
export const timeWindow = {
  start_time: textProperty('Start date ISO string (default: 30 days ago; max 3 months from end_time)'),
  end_time: textProperty('End date ISO string (default: now)'),
}

type ValueOf<P> = P extends Property<infer Value> ? Value : never
type InputOf<P extends Properties, Needed extends keyof P> = {
  [Name in Needed]: ValueOf<P[Name]>
} & { [Name in Exclude<keyof P, Needed>]?: ValueOf<P[Name]> }

/** Sends requests as the signed-in member. Rejects if they fail. */
export type AskStudio = <Argument extends { apiParam: APIParam }, Answer>(
  operation: BackendOperation<Argument, Answer>,
  argument: WithoutAPIParam<Argument>,
) => Promise<Answer>

export interface ToolCall<Input = object> {
  ask: AskStudio
  namespace: string
  /** Exactly as the model has sent it, unchecked. Missing or wrong values make the tool fail. */
  input: Input
  hub: Pick<Hub, 'appVars' | 'libs' | 'use'>
  now: Date
}

export interface HubTool extends OfferedTool {
  /** The result is sent to the model as JSON. */
  run(call: ToolCall): unknown
}

interface Description<P extends Properties, Needed extends keyof P> {
  name: string
  description: string
  properties: P
  required?: readonly Needed[]
  run(call: ToolCall<InputOf<P, Needed>>): unknown
}

/** The studio would search for the text "null". */
const withoutNulls = (input: object): object =>
  Object.fromEntries(Object.entries(input).filter(([, value]) => value !== null))

const THIRTY_DAYS_MS = 2_592_000_000

/** Models often leave out the times, although they are required. */
const fillWindow = ({ input, now }: ToolCall<{ start_time?: string; end_time?: string }>) => ({
  start_time: input.start_time || new Date(now.getTime() - THIRTY_DAYS_MS).toISOString(),
  end_time: input.end_time || now.toISOString(),
})

export function hubTool<P extends Properties, Needed extends keyof P & string = never>({
  name,
  description,
  properties,
  required,
  run,
}: Description<P, Needed>): HubTool {
  return {
    name,
    description,
    input_schema: { type: 'object', properties, ...(required && { required: [...required] }) },
    run(call) {
      const given = withoutNulls(call.input)
      const input = 'start_time' in properties ? { ...given, ...fillWindow(call) } : given
      return run({ ...call, input: input as InputOf<P, Needed> })
    },
  }
}
