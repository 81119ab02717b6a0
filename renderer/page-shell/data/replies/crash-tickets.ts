/** Tickets about crashes. The hooks for feedback have the same names, in a file of their own. */
import { fetchIssue, linkTicketToIssue } from '../../../../shared/api/crash-issues/operations.ts'
import {
  addTicketWebLink,
  createTicket,
  fetchJiraTicketList,
  fetchTicketIssueTypeList,
} from '../../../../shared/api/crash-tickets/operations.ts'
import { actIfStill, fetchState, mutation, once, retried } from '../../../foundation/backend/backend.ts'
import type { OfGame } from '../../../foundation/backend/backend.ts'
import { ticketWithLink } from './new-ticket.ts'
import { freshErrors } from './screen-errors.ts'

export const useTicketIssueTypeList = fetchState(retried(fetchTicketIssueTypeList), freshErrors)
export const useJiraTicketList = fetchState(retried(fetchJiraTicketList), freshErrors)

interface OfIssue extends OfGame {
  issueId: string
  /** The issue's ticket as the form has opened with it, empty without one. */
  ticketBefore: string
}

/** A crash has one ticket. The one that a colleague has given it meanwhile stays. */
const whileTicketIs = <T>(
  { apiAsyncParam, namespace, gameId, issueId, ticketBefore }: OfIssue,
  act: Parameters<typeof actIfStill<unknown, T>>[0]['act'],
) =>
  actIfStill({
    read: () => once(fetchIssue)({ apiAsyncParam, namespace, gameId, issueId }),
    isStill: ({ third_party_issue_id: ticketId }) => ticketId === ticketBefore,
    act,
  })

const link = once(linkTicketToIssue)
export const useLinkIssue = mutation(
  (asked: Parameters<typeof link>[0] & OfIssue) => whileTicketIs(asked, () => link(asked)),
  freshErrors,
)

const make = once(createTicket)
const create = ticketWithLink(
  (asked: Parameters<typeof make>[0] & OfIssue) => whileTicketIs(asked, () => make(asked)),
  once(addTicketWebLink),
)
export const useCreateTicket = mutation(create, { ...freshErrors, gives: 'reply' })
