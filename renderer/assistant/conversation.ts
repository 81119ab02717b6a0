/** What has been said, and the answer that is under way. */
import type { Finish, ToolUse } from '../../shared/assistant/channels.ts'
import type { ChatMessage } from '../../shared/assistant/chat.ts'

export type Said = Pick<ChatMessage, 'role' | 'content' | 'id' | 'vote'>

export interface Conversation {
  said: readonly Said[]
  /** From the question until the main process has finished it. */
  answer: { text: string; tools: readonly ToolUse[] } | null
}

export const SILENCE: Conversation = { said: [], answer: null }
const NOTHING_YET = { text: '', tools: [] }

export const conversationSteps = {
  load: (now: Conversation, said: readonly Said[]): Conversation =>
    // What the member has asked meanwhile is newer than what was stored.
    now.said.length > 0 ? now : { ...now, said },
  ask: ({ said }: Conversation, content: string): Conversation => ({
    said: [...said, { role: 'user', content }],
    answer: NOTHING_YET,
  }),
  hear: (now: Conversation, piece: string): Conversation => {
    const { text, tools } = now.answer ?? NOTHING_YET
    return { ...now, answer: { text: text + piece, tools } }
  },
  useTool: (now: Conversation, tool: ToolUse): Conversation => {
    const { text, tools } = now.answer ?? NOTHING_YET
    return { ...now, answer: { text, tools: [...tools, tool] } }
  },
  endTool: (now: Conversation, { id }: ToolUse): Conversation =>
    now.answer
      ? { ...now, answer: { ...now.answer, tools: now.answer.tools.filter((tool) => tool.id !== id) } }
      : now,
  /** The whole answer takes the place of its pieces. */
  finish: ({ said }: Conversation, { content, id }: Finish): Conversation => {
    const answer: Said = { role: 'assistant', content, ...(id !== undefined && { id }) }
    return { said: content === '' ? said : [...said, answer], answer: null }
  },
}
