/** Tickets about players' feedback. The hooks for crashes have the same names, in a file of their own. */
import {
  addTicketWebLink,
  createTicket,
  fetchJiraTicketList,
  fetchTicketIssueTypeList,
} from '../../../../shared/api/feedback-tickets/operations.ts'
import { linkTicketToFeedback } from '../../../../shared/api/feedback/operations.ts'
import { isLeft } from '../../../../shared/core/result.ts'
import { fetchState, mutation, once, retried } from '../../../foundation/backend/backend.ts'
import { freshErrors } from './screen-errors.ts'

export const useUnlinkIssue = mutation(once(linkTicketToFeedback), freshErrors)
export const useTicketIssueTypeList = fetchState(retried(fetchTicketIssueTypeList), freshErrors)
export const useJiraTicketList = fetchState(retried(fetchJiraTicketList), { ...freshErrors, overlaps: true })

const create = once(createTicket)
const addWebLink = once(addTicketWebLink)
type WebLink = Omit<Parameters<typeof addWebLink>[0], 'thirdPartyTicketId'>

/** With a link back to the feedback. A ticket without it counts as failed, though it stands in the tracker. */
export const useCreateTicket = mutation(
  async (ticket: Parameters<typeof create>[0] & WebLink) => {
    const created = await create(ticket)
    if (isLeft(created)) return created
    const linked = await addWebLink({ ...ticket, thirdPartyTicketId: created.right.id })
    return isLeft(linked) ? linked : created
  },
  { ...freshErrors, gives: 'reply' },
)

const link = retried(linkTicketToFeedback)

/** Links a ticket that exists, in both directions. */
export const useLinkIssue = mutation(async (issue: Parameters<typeof link>[0] & WebLink) => {
  const linked = await link(issue)
  if (isLeft(linked)) return linked
  return retried(addTicketWebLink)({ ...issue, thirdPartyTicketId: issue.ticket.id })
}, freshErrors)
