/** The member's current conversation: the answer in progress, and what is stored. */
import type {
  AnswerUnderWay,
  Finish,
  ToolQuestion,
  ToolUse,
  UsedTool,
} from '../../../shared/assistant/channels.ts'
import type { ChatMessage } from '../../../shared/assistant/chat.ts'
import { endTool, startTool } from '../../../shared/assistant/used-tools.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import type { ChatHistory } from '../chat-history.ts'
import { makeToolQuestions } from './tool-questions.ts'
import type { ToolQuestions } from './tool-questions.ts'

interface AnswerEvents {
  onText(piece: string): void
  onToolStart(use: ToolUse): void
  onToolEnd(use: ToolUse): void
  onFinish(finish: Finish): void
}

/** What is published to the pages. */
export interface PageEvents extends AnswerEvents {
  /** Null once the question is answered. */
  onToolQuestion(question: ToolQuestion | null): void
}

/** Grows while the model speaks, so the text so far is known even if the rest never arrives. */
export interface Answer {
  /** The id of the model's last message. */
  id?: string
  content: string
}

/** One prompt's part in the conversation. Once the conversation is cleared, nothing more is published or stored. */
export interface Joined extends AnswerEvents, Pick<ToolQuestions, 'mayUse'> {
  readonly signal: AbortSignal
  readonly answer: Answer
  addMessageToHistory(role: ChatMessage['role'], said: Answer): Promise<void>
  /** Removes a question from the stored conversation that could not be answered. */
  removeLatestMessageFromUser(): Promise<void>
}

export interface Conversations {
  join(): Joined
  underWay(): AnswerUnderWay | null
  /** Passes on the member's answer to the question with this id. */
  answerToolQuestion: ToolQuestions['answer']
  /** Ends the conversation. Later prompts start a new one. */
  end(): void
}

interface ConversationParts {
  history: ChatHistory
  clock: Clock
  page: PageEvents
}

export function makeConversations({ history, clock, page }: ConversationParts): Conversations {
  let over = new AbortController()
  let questions = makeToolQuestions(over.signal, page.onToolQuestion)
  let newest: { answer: Answer; tools: UsedTool[] } | null = null

  function join(): Joined {
    const { signal } = over
    const mine = (newest = { answer: { content: '' }, tools: [] as UsedTool[] })
    const unlessOver =
      <Payload>(listener: (payload: Payload) => void) =>
      (payload: Payload) => {
        if (!signal.aborted) listener(payload)
      }
    const change = (edit: (stored: readonly ChatMessage[]) => readonly ChatMessage[]) =>
      history.change((stored) => (signal.aborted ? stored : edit(stored)))
    return {
      signal,
      answer: mine.answer,
      mayUse: questions.mayUse,
      onText: unlessOver((piece) => {
        mine.tools = []
        page.onText(piece)
      }),
      onToolStart: unlessOver((use) => {
        mine.tools = startTool(mine.tools, use)
        page.onToolStart(use)
      }),
      onToolEnd: unlessOver((use) => {
        mine.tools = endTool(mine.tools, use)
        page.onToolEnd(use)
      }),
      onFinish: unlessOver((finish) => {
        if (newest === mine) newest = null
        page.onFinish(finish)
      }),
      addMessageToHistory: (role, said) =>
        change((stored) => [...stored, { role, ...said, timestamp: clock.now() }]),
      removeLatestMessageFromUser: () =>
        change((stored) => (stored.at(-1)?.role === 'user' ? stored.slice(0, -1) : stored)),
    }
  }

  return {
    join,
    underWay() {
      const question = questions.open()
      return newest && { text: newest.answer.content, tools: newest.tools, ...(question && { question }) }
    },
    answerToolQuestion: (answer) => questions.answer(answer),
    end() {
      over.abort()
      over = new AbortController()
      questions = makeToolQuestions(over.signal, page.onToolQuestion)
      newest = null
    },
  }
}
