/** The conversation as it is stored and displayed. */
import { list, number, oneOf, optionalOrNull, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

export const ChatMessageCodec = record(
  {
    role: oneOf('user', 'assistant'),
    content: text,
    timestamp: number,
    tool: optionalOrNull(text),
    /** The model's id of an answer. Votes refer to it. */
    id: optionalOrNull(text),
    vote: optionalOrNull(oneOf(-1, 0, 1)),
  },
  'ChatMessage',
)
export type ChatMessage = TypeOf<typeof ChatMessageCodec>

/** Oldest first. */
export const ChatHistoryCodec = record({ messages: list(ChatMessageCodec) }, 'ChatHistory')
