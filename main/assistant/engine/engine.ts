/** One prompt from the member's question to the stored answer. */
import type { Finish, Prompt, ToolUse } from '../../../shared/assistant/channels.ts'
import type { ChatMessage } from '../../../shared/assistant/chat.ts'
import { getEnvironment } from '../../../shared/frame/app-vars.ts'
import type { Hub } from '../../frame/hub.ts'
import { assistantLogger } from '../../frame/logs/logs.ts'
import { sessionManager } from '../../frame/session/session.ts'
import type { ChatHistory } from '../chat-history.ts'
import { HELP_TEXT } from '../prompt/help-text.ts'
import { chooseHistory } from '../prompt/smart-history.ts'
import { makeSystemTexts } from '../prompt/system-texts.ts'
import { readToolTest } from '../prompt/tool-test.ts'
import { failureText } from './failure-text.ts'
import { exchange } from './rounds.ts'
import type { ToolRunner } from './tool-runner.ts'

interface Told {
  onText(piece: string): void
  onToolStart(use: ToolUse): void
  onToolEnd(use: ToolUse): void
  onFinish(finish: Finish): void
}

interface EngineParts extends Told {
  hub: Hub
  history: ChatHistory
  tools: ToolRunner
}

const HISTORY_LENGTH = 10

export interface Engine {
  /** Never fails: what has gone wrong is told as the answer. */
  answer(prompt: Prompt): Promise<void>
  /** Ends what is being answered, and clears the conversation. */
  forget(): Promise<void>
}

export function makeEngine({ hub, history, tools, ...page }: EngineParts): Engine {
  const { clock } = hub.machine
  const model = getEnvironment(hub.appVars) === 'PROD' ? 'claude-sonnet-4-5' : 'claude-haiku-4-5'
  let conversation = new AbortController()

  const now = () => new Date(clock.now())

  async function makeClient(signal: AbortSignal) {
    const session = await hub.use(sessionManager).safeGetSession()
    if (!session) throw new Error('Session not found')
    // Large, and most starts of the hub never need it.
    const { makeMessagesClient } = await import('./messages-client.ts')
    const baseUrl = hub.appVars.vars.NIMBREL_BASE_URL
    return makeMessagesClient({ baseUrl, session, machine: hub.machine, signal })
  }

  /** What is said in a conversation that was cleared meanwhile is neither told nor kept. */
  function joinConversation() {
    const { signal } = conversation
    const unlessOver =
      <Payload>(listener: (payload: Payload) => void) =>
      (payload: Payload) => {
        if (!signal.aborted) listener(payload)
      }
    const told: Told = {
      onText: unlessOver(page.onText),
      onToolStart: unlessOver(page.onToolStart),
      onToolEnd: unlessOver(page.onToolEnd),
      onFinish: unlessOver(page.onFinish),
    }
    const change = (edit: (stored: readonly ChatMessage[]) => readonly ChatMessage[]) =>
      history.change((stored) => (signal.aborted ? stored : edit(stored)))
    const store = (role: ChatMessage['role'], content: string, id?: string) => {
      const said = { role, content, timestamp: clock.now(), ...(id !== undefined && { id }) }
      return change((stored) => [...stored, said])
    }
    return { signal, told, change, store }
  }
  type Joined = ReturnType<typeof joinConversation>

  async function answerHelp(message: string, { told, store }: Joined): Promise<void> {
    told.onText(HELP_TEXT)
    await store('user', message)
    await store('assistant', HELP_TEXT)
    told.onFinish({ content: HELP_TEXT })
  }

  async function testTool(test: Exclude<ReturnType<typeof readToolTest>, null>, { told }: Joined) {
    if (test === 'nothing') return told.onFinish({ content: '' })
    const content = `\`\`\`\n${await tools.run(test.name, test.input)}\n\`\`\``
    told.onText(content)
    told.onFinish({ content })
  }

  async function askModel(prompt: Prompt, { signal, told, store }: Joined): Promise<void> {
    const client = await makeClient(signal)
    const recent = (await history.load()).slice(-HISTORY_LENGTH)
    const messages = await chooseHistory(prompt.message, recent, client.askBriefly)
    assistantLogger({
      scope: 'sendPrompt / smartHistory',
      message: { read: recent.length, told: messages.length - 1 },
    })
    await store('user', prompt.message)
    const system = makeSystemTexts(prompt, now())
    const answer = await exchange({ ...told, client, model, system, messages, tools })
    await store('assistant', answer.content, answer.id)
    told.onFinish(answer)
  }

  return {
    async answer(prompt) {
      const joined = joinConversation()
      let said = ''
      const onText = (piece: string) => {
        said += piece
        joined.told.onText(piece)
      }
      const listening = { ...joined, told: { ...joined.told, onText } }
      try {
        const test = readToolTest(prompt.message)
        if (prompt.message.trim() === '/help') await answerHelp(prompt.message, listening)
        else if (test) await testTool(test, listening)
        else await askModel(prompt, listening)
      } catch (error) {
        assistantLogger({ scope: 'sendPrompt / error', message: { error } })
        const text = failureText(error, now())
        joined.told.onText(text)
        joined.told.onFinish({ content: `${said}\n\n\n${text}` })
        await joined.change((stored) => (stored.at(-1)?.role === 'user' ? stored.slice(0, -1) : stored))
      }
    },
    async forget() {
      conversation.abort()
      conversation = new AbortController()
      await history.clear()
    },
  }
}
