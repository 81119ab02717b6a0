/** Takes a prompt from the member's question to the stored answer. */
import type { AnswerUnderWay, Prompt } from '../../../shared/assistant/channels.ts'
import type { ChatMessage } from '../../../shared/assistant/chat.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { getEnvironment } from '../../../shared/frame/app-vars.ts'
import type { Hub } from '../../frame/hub.ts'
import { assistantLogger } from '../../frame/logs/logs.ts'
import { sessionManager } from '../../frame/session/session.ts'
import type { ChatHistory } from '../chat-history.ts'
import { HELP_MESSAGE } from '../prompt/help-text.ts'
import { buildSmartHistory } from '../prompt/smart-history.ts'
import { makeSystemTexts } from '../prompt/system-texts.ts'
import { isTypedToolTest, readToolTest } from '../prompt/tool-test.ts'
import type { ToolTest } from '../prompt/tool-test.ts'
import { makeConversations } from './conversation.ts'
import type { Conversations, Joined, PageEvents } from './conversation.ts'
import { failureText } from './failure-text.ts'
import type { MessagesClient } from './messages-client.ts'
import { exchange } from './rounds.ts'
import type { ToolRunner } from './tool-runner.ts'

interface EngineParts {
  hub: Hub
  history: ChatHistory
  tools: ToolRunner
  page: PageEvents
}

const HISTORY_LENGTH = 10

export interface Engine {
  /** Never rejects: a failure is reported as the answer. */
  sendPrompt(prompt: Prompt): Promise<void>
  /** Null while nothing is being answered. */
  underWay(): AnswerUnderWay | null
  answerToolQuestion: Conversations['answerToolQuestion']
  loadChatHistory(): Promise<ChatMessage[]>
  /** Cancels the answer in progress and deletes the conversation. */
  clearChatHistory(): Promise<void>
}

export function makeEngine({ hub, history, tools, page }: EngineParts): Engine {
  const { clock } = hub.machine
  const model = getEnvironment(hub.appVars) === 'PROD' ? 'claude-sonnet-4-5' : 'claude-haiku-4-5'
  const conversations = makeConversations({ history, clock, page })
  const now = () => new Date(clock.now())

  async function getSession() {
    const session = await hub.use(sessionManager).safeGetSession()
    if (!session) throw new Error('Session not found')
    return session
  }

  async function renewToken(): Promise<string | null> {
    const renewed = await hub.use(sessionManager).refreshSession()
    return isLeft(renewed) ? null : renewed.right.access_token
  }

  async function makeClient(signal: AbortSignal): Promise<MessagesClient> {
    const session = await getSession()
    // Imported late, because the library is large and most sessions never use it.
    const { makeMessagesClient } = await import('./messages-client.ts')
    const baseUrl = hub.appVars.vars.NIMBREL_BASE_URL
    return makeMessagesClient({ baseUrl, session, renewToken, machine: hub.machine, signal })
  }

  async function answerHelp(message: string, joined: Joined): Promise<void> {
    const help = { content: HELP_MESSAGE }
    joined.onText(HELP_MESSAGE)
    await joined.addMessageToHistory('user', { content: message })
    await joined.addMessageToHistory('assistant', help)
    joined.onFinish(help)
  }

  async function testTool(
    test: ToolTest | 'nothing',
    joined: Joined,
    mayUse: Joined['mayUse'],
  ): Promise<void> {
    if (test === 'nothing') return joined.onFinish({ content: '' })
    const result = await tools.run(test.name, test.input, mayUse)
    const content = `\`\`\`\n${result}\n\`\`\``
    joined.onText(content)
    joined.onFinish({ content })
  }

  async function askModel(prompt: Prompt, joined: Joined): Promise<void> {
    const client = await makeClient(joined.signal)
    // Starts early, so that slow servers are asked while the rest is prepared.
    const firstTools = tools.list()
    const recent = (await history.load()).slice(-HISTORY_LENGTH)
    // Stored before any request: a page that reloads now shows only stored messages.
    await joined.addMessageToHistory('user', { content: prompt.message })
    const messages = await buildSmartHistory(prompt.message, recent, client.askBriefly)
    assistantLogger({
      scope: 'sendPrompt / smartHistory',
      message: {
        totalHistory: recent.length,
        includedMessages: messages.length - 1,
        newMessage: prompt.message,
      },
    })
    const system = makeSystemTexts(prompt, now())
    await exchange({ client, model, system, messages, firstTools, tools, joined })
    await joined.addMessageToHistory('assistant', joined.answer)
    joined.onFinish(joined.answer)
  }

  async function answer(prompt: Prompt, joined: Joined): Promise<void> {
    await getSession()
    const test = readToolTest(prompt.message)
    if (prompt.message.trim() === '/help') return answerHelp(prompt.message, joined)
    if (!test) return askModel(prompt, joined)
    // No need to ask a member who has typed the tool and its input themselves.
    return testTool(test, joined, isTypedToolTest(prompt.message) ? async () => true : joined.mayUse)
  }

  return {
    async sendPrompt(prompt) {
      const joined = conversations.join()
      try {
        await answer(prompt, joined)
      } catch (error) {
        assistantLogger({ scope: 'sendPrompt / error', message: { error } })
        const text = failureText(error, now())
        joined.onText(text)
        joined.onFinish({ content: `${joined.answer.content}\n\n\n${text}` })
        await joined.removeLatestMessageFromUser()
      }
    },
    underWay: conversations.underWay,
    answerToolQuestion: conversations.answerToolQuestion,
    async loadChatHistory() {
      const messages = await history.load()
      const isCutOff = messages.at(-1)?.role === 'user' && !conversations.underWay()
      if (!isCutOff) return messages
      // The hub quit before it had answered, and the member would wait forever.
      return [...messages, { role: 'assistant', content: failureText(null, now()), timestamp: clock.now() }]
    },
    async clearChatHistory() {
      conversations.end()
      await history.clear()
    },
  }
}
