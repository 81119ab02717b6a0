import { anything, list } from '../../core/codec.ts'
import { operation } from '../operation/operation.ts'
import { JiraTicketCodec, TicketCodec, TicketIssueTypeCodec } from '../tickets/records.ts'
import { newTicketBody, webLinkBody } from '../tickets/requests.ts'

const GAME = 'feedback/namespaces/{namespace}/games/{gameId}'
const TRACKER = `${GAME}/thirdpartyplatforms/{platformId}`

export const fetchTicketIssueTypeList = operation(`GET ${TRACKER}/issuetypes`, list(TicketIssueTypeCodec))

/** `issueId` is the feedback's id. */
export const createTicket = operation(
  `POST ${GAME}/feedbacks/{issueId}/thirdpartyplatforms/{platformId}`,
  TicketCodec,
  { body: newTicketBody },
)

export const addTicketWebLink = operation(
  `POST ${TRACKER}/tickets/{thirdPartyTicketId}/remotelinks`,
  anything,
  { body: webLinkBody },
)

export const fetchJiraTicketList = operation(`GET ${TRACKER}/feedbacks`, list(JiraTicketCodec), {
  query: ({ query }: { query?: string }) => ({ query }),
})

/**
 * Clears the tracker tokens that the service has cached. Call this before you unlink an account. The path really says
 * "namespace", not "namespaces".
 */
export const invalidateThirdpartyFeedbackReporterTokenCache = operation(
  'DELETE feedback/namespace/{namespace}/thirdpartyplatforms/{platformId}/caches',
  anything,
)
