import { anything } from '../../core/codec.ts'
import { operation, rest } from '../operation/operation.ts'
import { ticketLinkBody } from '../tickets/requests.ts'
import { FeedbackCodec, FeedbackListResponseCodec } from './records.ts'
import type { FeedbackType } from './records.ts'

const GAME = 'feedback/namespaces/{namespace}/games/{gameId}'

export interface FeedbackFilter {
  limit?: number
  offset?: number
  type?: FeedbackType
  playtestId?: string
  platformId?: number | string
  status?: string
  /** A field and a direction, such as "crashes:desc". */
  sortBy?: string
  /** ISO 8601 in UTC. */
  startTime?: string
  endTime?: string
  userId?: string
}

export const fetchFeedbackList = operation(`GET ${GAME}/feedbacks`, FeedbackListResponseCodec, {
  query: rest<FeedbackFilter>(),
})

export const fetchFeedback = operation(
  `GET ${GAME}/versions/{gameVersionId}/builds/{buildId}/sessions/{sessionId}/feedbacks/{feedbackId}`,
  FeedbackCodec,
)

/** Changes the status of a feedback entry. */
export const updateTicketStatus = operation(`PATCH ${GAME}/feedbacks/{feedbackId}`, anything, {
  body: ({ thirdPartyIssueId, status }: { thirdPartyIssueId: string; status: string }) => ({
    third_party_issue_id: thirdPartyIssueId,
    status: { resolution: status },
  }),
})

/** Changes the status of several feedback entries. */
export const updateBulkTicketStatus = operation(`PATCH ${GAME}/feedbacks/status`, anything, {
  body: ({ feedbacks }: { feedbacks: object[] }) => feedbacks,
})

export const linkTicketToFeedback = operation(`PATCH ${GAME}/feedbacks/{feedbackId}`, anything, {
  body: ticketLinkBody,
})
