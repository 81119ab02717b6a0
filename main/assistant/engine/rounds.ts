/** The exchange with the model: it answers, or first uses tools, again and again. */
import { assistantLogger } from '../../frame/logs/logs.ts'
import type { Joined } from './conversation.ts'
import type { Message, MessagesClient, OfferedTool, SystemText, Turn } from './messages-client.ts'
import type { ToolRunner } from './tool-runner.ts'

const MOST_ROUNDS = 10
/** What is shorter after the last round is no answer yet. */
const ANSWER_LENGTH = 200
/** The service refuses a question that is longer than the model can read, and with it the whole prompt. */
const LONGEST_RESULT = 100_000
const PLEASE_ANSWER =
  'Based on the search results above, please provide a clear answer to my original question.'

export interface Exchange {
  client: MessagesClient
  model: string
  system: { first: SystemText[]; afterTools: SystemText[] }
  messages: readonly Turn[]
  firstTools: Promise<OfferedTool[]>
  /** Listed again for every later request, since servers come and go. */
  tools: ToolRunner
  /** Hears what happens, and has the whole answer in the end. */
  joined: Joined
}

const usesOf = ({ content }: Message) => content.filter((block) => block.type === 'tool_use')

const isLong = ({ content: [first] }: Message): boolean =>
  first?.type === 'text' && first.text.length >= ANSWER_LENGTH

const isBlank = (block: Message['content'][number]) => block.type === 'text' && block.text.trim() === ''

/** Some models end without a word once their tools have told them everything. */
const saysNothing = ({ content }: Message): boolean =>
  !content.some((block) => block.type === 'text' && !isBlank(block))

function shortenResult(result: string): string {
  if (result.length <= LONGEST_RESULT) return result
  // The cut may go through an emoji, and the service refuses half of one.
  const beginning = result.slice(0, LONGEST_RESULT).toWellFormed()
  return `${beginning}\n\n[Shortened: the whole result has ${result.length} characters]`
}

export async function exchange({ client, model, system, tools, joined, ...given }: Exchange): Promise<void> {
  const messages = [...given.messages]
  const { answer } = joined
  async function ask(texts: SystemText[], offered?: OfferedTool[]): Promise<Message> {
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
    const toolResult = shortenResult(result)
    joined.onToolEnd({ name, id })
    // The member's own servers read and write whatever they are let to, and logs are sent to support.
    const logged = tools.isOfHub(name) ? { toolUse, toolResult } : { name, resultLength: toolResult.length }
    assistantLogger({ scope: 'executeToolCall', message: { ...logged, id } })
    return { type: 'tool_result' as const, tool_use_id: id, content: toolResult }
  }

  let message = await ask(system.first, await given.firstTools)
  let rounds = 0
  for (let uses = usesOf(message); uses.length > 0 && rounds < MOST_ROUNDS; uses = usesOf(message)) {
    rounds += 1
    const results = await Promise.all(uses.map(use))
    // The service takes back all that it has said, but for blank texts.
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
