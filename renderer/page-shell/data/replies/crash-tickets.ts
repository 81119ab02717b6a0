/** Tickets about crashes. The hooks for feedback have the same names, in a file of their own. */
import { linkTicketToIssue } from '../../../../shared/api/crash-issues/operations.ts'
import {
  addTicketWebLink,
  createTicket,
  fetchJiraTicketList,
  fetchTicketIssueTypeList,
} from '../../../../shared/api/crash-tickets/operations.ts'
import { isLeft } from '../../../../shared/core/result.ts'
import { fetchState, mutation, once, retried } from '../../../foundation/backend/backend.ts'
import { freshErrors } from './screen-errors.ts'

export const useLinkIssue = mutation(once(linkTicketToIssue), freshErrors)
export const useTicketIssueTypeList = fetchState(retried(fetchTicketIssueTypeList), freshErrors)
export const useJiraTicketList = fetchState(retried(fetchJiraTicketList), freshErrors)

const create = once(createTicket)
const addWebLink = once(addTicketWebLink)
type NewTicket = Parameters<typeof create>[0] & Omit<Parameters<typeof addWebLink>[0], 'thirdPartyTicketId'>

/** With a link back to the crash. A ticket without it counts as failed, though it stands in the tracker. */
export const useCreateTicket = mutation(
  async (ticket: NewTicket) => {
    const created = await create(ticket)
    if (isLeft(created)) return created
    const linked = await addWebLink({ ...ticket, thirdPartyTicketId: created.right.id })
    return isLeft(linked) ? linked : created
  },
  { ...freshErrors, gives: 'reply' },
)
