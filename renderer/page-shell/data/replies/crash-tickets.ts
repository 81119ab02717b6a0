/** Tickets about crashes. The hooks in `feedback-tickets.ts` have the same names, but are for players' feedback. */
import { fetchIssue, linkTicketToIssue } from '../../../../shared/api/crash-issues/operations.ts'
import {
  addTicketWebLink,
  createTicket,
  fetchJiraTicketList,
  fetchTicketIssueTypeList,
} from '../../../../shared/api/crash-tickets/operations.ts'
import { fetchState, mutation, once, retried } from '../../../foundation/backend/backend.ts'
import type { OfGame } from '../../../foundation/backend/backend.ts'
import { linkUnlessChanged, ticketWithLink } from './new-ticket.ts'
import { freshErrors } from './screen-errors.ts'

export const useTicketIssueTypeList = fetchState(retried(fetchTicketIssueTypeList), freshErrors)
export const useJiraTicketList = fetchState(retried(fetchJiraTicketList), freshErrors)

interface OfIssue extends OfGame {
  issueId: string
}

const readLinked = ({ apiAsyncParam, namespace, gameId, issueId }: OfIssue) =>
  once(fetchIssue)({ apiAsyncParam, namespace, gameId, issueId })

const link = once(linkTicketToIssue)
export const useLinkIssue = mutation(
  linkUnlessChanged<Parameters<typeof link>[0] & OfIssue>(readLinked, link),
  freshErrors,
)

const make = once(createTicket)
export const useCreateTicket = mutation(
  ticketWithLink<Parameters<typeof make>[0] & OfIssue>({
    readLinked,
    make,
    addLink: once(addTicketWebLink),
  }),
  { ...freshErrors, gives: 'reply' },
)
