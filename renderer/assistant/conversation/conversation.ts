/** The messages so far, and the answer in progress. */
import type { AnswerUnderWay, Finish, ToolQuestion, ToolUse } from '../../../shared/assistant/channels.ts'
import type { ChatMessage } from '../../../shared/assistant/chat.ts'
import { endTool, startTool } from '../../../shared/assistant/used-tools.ts'

export type Said = Pick<ChatMessage, 'role' | 'content' | 'id' | 'vote'>
export type Vote = 1 | -1 | null

export interface Conversation {
  said: readonly Said[]
  /** Set from the question until `onFinish`. */
  answer: AnswerUnderWay | null
}

export const SILENCE: Conversation = { said: [], answer: null }
const NOTHING_YET: AnswerUnderWay = { text: '', tools: [] }

/**
 * The answer in progress is the last line, and keeps its index when it is finished, so that React doesn't draw it
 * again.
 */
export const linesOf = ({ said, answer }: Conversation): readonly Said[] =>
  answer ? [...said, { role: 'assistant', content: answer.text }] : said

export const conversationSteps = {
  ask: ({ said }: Conversation, content: string): Conversation => ({
    said: [...said, { role: 'user', content }],
    answer: NOTHING_YET,
  }),
  hear: (now: Conversation, piece: string): Conversation => {
    const { text, tools } = now.answer ?? NOTHING_YET
    // The finished answer also has a gap between the texts before and after a tool.
    const gap = tools.length > 0 ? '\n\n' : ''
    return { ...now, answer: { text: text + gap + piece, tools: [] } }
  },
  useTool: (now: Conversation, tool: ToolUse): Conversation => {
    const answer = now.answer ?? NOTHING_YET
    return { ...now, answer: { ...answer, tools: startTool(answer.tools, tool) } }
  },
  endTool: (now: Conversation, tool: ToolUse): Conversation =>
    now.answer ? { ...now, answer: { ...now.answer, tools: endTool(now.answer.tools, tool) } } : now,
  /** Null once the member has answered. */
  askMember: (now: Conversation, question: ToolQuestion | null): Conversation =>
    now.answer ? { ...now, answer: { ...now.answer, question: question ?? undefined } } : now,
  /** The complete text replaces the pieces. */
  finish: ({ said }: Conversation, { content, id }: Finish): Conversation => {
    const answer: Said = { role: 'assistant', content, ...(id !== undefined && { id }) }
    return { said: content === '' ? said : [...said, answer], answer: null }
  },
  vote: (now: Conversation, id: string, vote: Vote): Conversation => ({
    ...now,
    said: now.said.map((one) => (one.id === id ? { ...one, vote } : one)),
  }),
}
