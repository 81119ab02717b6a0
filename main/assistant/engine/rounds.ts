/** The exchange with the model: it may use tools for several rounds before it answers. */
import { assistantLogger } from '../../frame/logs/logs.ts'
import type { Joined } from './conversation.ts'
import type { ModelMessage, MessagesClient, OfferedTool, SystemText, ModelTurn } from './messages-client.ts'
import type { ToolRunner } from './tool-runner.ts'

const MOST_ROUNDS = 10
/** A shorter text after the last round doesn't count as an answer. */
const ANSWER_LENGTH = 200
/** In characters. The service refuses a whole prompt that is longer than the model can read. */
const LONGEST_RESULT = 100_000
/** For all results of a prompt together. */
const ROOM_FOR_RESULTS = 300_000
/** Always fits, so that the model learns whether a tool has done its work. */
const SHORT_RESULT = 2000
const PLEASE_ANSWER =
  'Based on the search results above, please provide a clear answer to my original question.'

export interface Exchange {
  client: MessagesClient
  model: string
  system: { first: SystemText[]; afterTools: SystemText[] }
  messages: readonly ModelTurn[]
  firstTools: Promise<OfferedTool[]>
  /** Asked for its list before every later request, since servers come and go. */
  tools: ToolRunner
  /** Gets the events of the answer, and its whole text. */
  joined: Joined
}

const usesOf = ({ content }: ModelMessage) => content.filter((block) => block.type === 'tool_use')

const isLong = ({ content: [first] }: ModelMessage): boolean =>
  first?.type === 'text' && first.text.length >= ANSWER_LENGTH

const isBlank = (block: ModelMessage['content'][number]) => block.type === 'text' && block.text.trim() === ''

/** Some models end without any text after their tools have run. */
const saysNothing = ({ content }: ModelMessage): boolean =>
  !content.some((block) => block.type === 'text' && !isBlank(block))

function shortenResult(result: string, room: number): string {
  const length = Math.max(SHORT_RESULT, Math.min(LONGEST_RESULT, room))
  if (result.length <= length) return result
  // The cut may split an emoji, and the service refuses half of one.
  const beginning = result.slice(0, length).toWellFormed()
  return `${beginning}\n\n[Shortened: the whole result has ${result.length} characters]`
}

export async function exchange({ client, model, system, tools, joined, ...given }: Exchange): Promise<void> {
  const messages = [...given.messages]
  const { answer } = joined
  let room = ROOM_FOR_RESULTS
  async function ask(texts: SystemText[], offered?: OfferedTool[]): Promise<ModelMessage> {
    const question = { model, system: texts, messages, ...(offered && { tools: offered }) }
    const message = await client.stream(question, (piece) => {
      answer.content += piece
      joined.onText(piece)
    })
    answer.id = message.id
    return message
  }

  async function use(toolUse: ReturnType<typeof usesOf>[number]) {
    const { name, id, input } = toolUse
    joined.onToolStart({ name, id })
    const result = await tools.run(name, (input ?? {}) as Record<string, unknown>, joined.mayUse)
    const toolResult = shortenResult(result, room)
    room -= toolResult.length
    joined.onToolEnd({ name, id })
    // A member's own servers may handle private data, and support gets the logs. So only the length is logged.
    const logged = tools.isOfHub(name) ? { toolUse, toolResult } : { name, resultLength: toolResult.length }
    assistantLogger({ scope: 'executeToolCall', message: { ...logged, id } })
    return { type: 'tool_result' as const, tool_use_id: id, content: toolResult }
  }

  let message = await ask(system.first, await given.firstTools)
  let rounds = 0
  for (let uses = usesOf(message); uses.length > 0 && rounds < MOST_ROUNDS; uses = usesOf(message)) {
    rounds += 1
    const results = await Promise.all(uses.map(use))
    // The service refuses blank texts, even those that it has sent itself.
    const said = message.content.filter((block) => !isBlank(block))
    messages.push({ role: 'assistant', content: said }, { role: 'user', content: results })
    answer.content += '\n\n'
    message = await ask(system.afterTools, rounds < MOST_ROUNDS ? await tools.list() : undefined)
    assistantLogger({ scope: 'sendPrompt / [Tool] Iteration', message: rounds })
  }
  const isAnswered = rounds === MOST_ROUNDS ? isLong(message) : !saysNothing(message)
  if (rounds > 0 && !isAnswered) {
    messages.push({ role: 'user', content: PLEASE_ANSWER })
    answer.content = ''
    message = await ask(system.afterTools)
  }
  if (saysNothing(message)) throw new Error('The model has said nothing')
}
