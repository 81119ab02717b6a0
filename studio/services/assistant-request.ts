/** The request to the assistant's model, and the errors for requests that the model would reject. */
import { anything, anyRecord, list, optional, record, text, union } from '../../shared/core/codec.ts'
import type { TypeOf } from '../../shared/core/codec.ts'
import { bodyOf, Refusal } from '../http/service.ts'
import type { Call } from '../http/service.ts'

const BlockCodec = record({
  type: text,
  text: optional(text),
  /** The first two belong to the use of a tool, the last two to its result. */
  id: optional(text),
  name: optional(text),
  tool_use_id: optional(text),
  content: optional(anything),
})
export type ContentBlock = TypeOf<typeof BlockCodec>

const AskedCodec = record({
  system: optional(list(BlockCodec)),
  messages: list(record({ role: text, content: union(text, list(BlockCodec)) })),
  tools: optional(list(record({ name: text, input_schema: anyRecord }))),
})
export type Asked = TypeOf<typeof AskedCodec>
type Message = Asked['messages'][number]

export const blocksIn = ({ content }: Message): readonly ContentBlock[] =>
  typeof content === 'string' ? [{ type: 'text', text: content }] : content

const isBlank = ({ type, text: said }: ContentBlock) => type === 'text' && !said?.trim()

/** The ids of tool uses without a result in the next message. */
const unanswered = (messages: readonly Message[]): string[] =>
  messages.flatMap((message, at) => {
    const next = messages[at + 1]
    const answered = next ? blocksIn(next).map(({ tool_use_id }) => tool_use_id) : []
    const wanted = blocksIn(message).filter(({ type }) => type === 'tool_use')
    return wanted.flatMap(({ id = '' }) => (answered.includes(id) ? [] : [id]))
  })

const hasOddInput = ({ input_schema }: NonNullable<Asked['tools']>[number]): boolean =>
  !Object.keys((input_schema['properties'] as object | undefined) ?? {}).every((key) =>
    /^[\w.-]{1,64}$/.test(key),
  )

function findFault({ system = [], messages, tools = [] }: Asked): string | null {
  const names = tools.map(({ name }) => name)
  const [missing] = unanswered(messages)
  if (new Set(names).size < names.length) return 'tools: Tool names must be unique.'
  if (!names.every((name) => /^[\w-]{1,64}$/.test(name)))
    return 'tools: A name has characters of other kinds.'
  if (tools.some(({ input_schema: { anyOf, oneOf, allOf } }) => anyOf ?? oneOf ?? allOf)) {
    return 'tools: input_schema does not support oneOf, allOf, or anyOf at the top level'
  }
  const odd = tools.findIndex(hasOddInput)
  if (odd !== -1)
    return `tools.${odd}.custom.input_schema.properties: Property keys have characters of other kinds.`
  if (messages[0]?.role !== 'user') return 'messages: first message must use the "user" role'
  if (system.some(isBlank)) return 'system: text content blocks must be non-empty'
  if (messages.flatMap(blocksIn).some(isBlank)) return 'messages: text content blocks must be non-empty'
  if (missing) return `messages: tool_use ids were found without tool_result blocks: ${missing}`
  return null
}

/** Rejects a request in the format of the model's own service. */
export function readAsked(call: Call): Asked {
  const asked = bodyOf(call, AskedCodec)
  const message = findFault(asked)
  if (!message) return asked
  throw new Refusal(400, message, { type: 'error', error: { type: 'invalid_request_error', message } })
}
