/** Tickets about players' feedback. The hooks for crashes have the same names, in a file of their own. */
import {
  addTicketWebLink,
  createTicket,
  fetchJiraTicketList,
  fetchTicketIssueTypeList,
} from '../../../../shared/api/feedback-tickets/operations.ts'
import { linkTicketToFeedback } from '../../../../shared/api/feedback/operations.ts'
import { updateThirdPartyGameConfig } from '../../../../shared/api/games/operations.ts'
import { isLeft } from '../../../../shared/core/result.ts'
import { fetchState, mutation, once, retried } from '../../../foundation/backend/backend.ts'
import { ticketWithLink } from './new-ticket.ts'
import { freshErrors } from './screen-errors.ts'
import { storeBoard } from './tracker.ts'

export const useUnlinkIssue = mutation(once(linkTicketToFeedback), freshErrors)
export const useTicketIssueTypeList = fetchState(retried(fetchTicketIssueTypeList), freshErrors)
export const useJiraTicketList = fetchState(retried(fetchJiraTicketList), { ...freshErrors, overlaps: true })

export const useCreateTicket = mutation(ticketWithLink(once(createTicket), once(addTicketWebLink)), {
  ...freshErrors,
  gives: 'reply',
})

const link = retried(linkTicketToFeedback)
const addWebLink = retried(addTicketWebLink)
type WebLink = Omit<Parameters<typeof addWebLink>[0], 'thirdPartyTicketId'>

/** Links a ticket that exists, in both directions. */
export const useLinkIssue = mutation(async (issue: Parameters<typeof link>[0] & WebLink) => {
  const linked = await link(issue)
  if (isLeft(linked)) return linked
  return addWebLink({ ...issue, thirdPartyTicketId: issue.ticket.id })
}, freshErrors)

/** The feedback service keeps a link to the project of its own. It gets it also when the game's could not be stored. */
export const useUpdateJiraBoard = mutation(async (board: Parameters<typeof storeBoard>[0]) => {
  const stored = await storeBoard(board)
  const kept = await once(updateThirdPartyGameConfig)(board)
  return isLeft(stored) ? stored : kept
}, freshErrors)
