/** The exchange with the model: it answers, or first uses tools, again and again. */
import type { ToolUse } from '../../../shared/assistant/channels.ts'
import { assistantLogger } from '../../frame/logs/logs.ts'
import type { Message, MessagesClient, OfferedTool, SystemText, Turn } from './messages-client.ts'
import type { ToolRunner } from './tool-runner.ts'

const MOST_ROUNDS = 10
/** What is shorter after the last round is no answer yet. */
const ANSWER_LENGTH = 200
const PLEASE_ANSWER =
  'Based on the search results above, please provide a clear answer to my original question.'

export interface Exchange {
  client: MessagesClient
  model: string
  system: { first: SystemText[]; afterTools: SystemText[] }
  messages: Turn[]
  /** Listed anew for every request, since servers come and go. */
  tools: ToolRunner
  onText(piece: string): void
  onToolStart(use: ToolUse): void
  onToolEnd(use: ToolUse): void
}

export interface Answer {
  id: string
  content: string
}

const usesOf = ({ content }: Message) => content.filter((block) => block.type === 'tool_use')

function isAnswered({ content: [first] }: Message): boolean {
  return first?.type === 'text' && first.text.length >= ANSWER_LENGTH
}

export async function exchange({ client, model, system, tools, ...parts }: Exchange): Promise<Answer> {
  const messages = [...parts.messages]
  let content = ''
  const ask = async (texts: SystemText[], offered?: OfferedTool[]) =>
    client.stream({ model, system: texts, messages, ...(offered && { tools: offered }) }, (piece) => {
      content += piece
      parts.onText(piece)
    })

  async function use({ name, id, input }: ReturnType<typeof usesOf>[number]) {
    parts.onToolStart({ name, id })
    const result = await tools.run(name, (input ?? {}) as Record<string, unknown>)
    parts.onToolEnd({ name, id })
    assistantLogger({ scope: 'executeToolCall', message: { name, input, id, result } })
    return { type: 'tool_result' as const, tool_use_id: id, content: result }
  }

  let message = await ask(system.first, await tools.list())
  let rounds = 0
  for (let uses = usesOf(message); uses.length > 0 && rounds < MOST_ROUNDS; uses = usesOf(message)) {
    rounds += 1
    const results = await Promise.all(uses.map(use))
    messages.push({ role: 'assistant', content: message.content }, { role: 'user', content: results })
    content += '\n\n'
    message = await ask(system.afterTools, rounds < MOST_ROUNDS ? await tools.list() : undefined)
    assistantLogger({ scope: 'sendPrompt / [Tool] Iteration', message: rounds })
  }
  if (rounds === MOST_ROUNDS && !isAnswered(message)) {
    messages.push({ role: 'user', content: PLEASE_ANSWER })
    content = ''
    message = await ask(system.afterTools)
  }
  return { id: message.id, content }
}
