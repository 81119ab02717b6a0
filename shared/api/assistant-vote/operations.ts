import { anything } from '../../core/codec.ts'
import { generateSigningHeaders } from '../../request/signing.ts'
import { operation } from '../operation/operation.ts'

export interface AIMessageVote {
  message_id: string
  /** 0 withdraws an earlier vote. */
  value: 1 | -1 | 0
}

export const voteAIMessage = operation('POST ai/namespaces/{namespace}/messages/vote', anything, {
  body: ({ body }: { body: AIMessageVote }) => body,
  moreHeaders: generateSigningHeaders,
})
