/** Tickets about players' feedback. The hooks in `crash-tickets.ts` have the same names, but are for crashes. */
import {
  addTicketWebLink,
  createTicket,
  fetchJiraTicketList,
  fetchTicketIssueTypeList,
} from '../../../../shared/api/feedback-tickets/operations.ts'
import { fetchFeedback, linkTicketToFeedback } from '../../../../shared/api/feedback/operations.ts'
import { updateThirdPartyGameConfig } from '../../../../shared/api/games/operations.ts'
import { isLeft, right } from '../../../../shared/core/result.ts'
import { fetchState, mutation, once, retried } from '../../../foundation/backend/backend.ts'
import type { OfGame } from '../../../foundation/backend/backend.ts'
import { linkUnlessChanged, ticketWithLink } from './new-ticket.ts'
import type { LinkedTicket, SeenTicket } from './new-ticket.ts'
import { freshErrors } from './screen-errors.ts'
import { storeBoard } from './tracker.ts'

export const useTicketIssueTypeList = fetchState(retried(fetchTicketIssueTypeList), freshErrors)
export const useJiraTicketList = fetchState(retried(fetchJiraTicketList), { ...freshErrors, overlaps: true })

interface OfFeedback extends OfGame, SeenTicket {
  /** The feedback's id. */
  issueId: string
  /** The session from which the feedback comes. Without it, the linked ticket can't be read. */
  session: { gameVersionId: string; buildId: string; sessionId: string } | null
}

async function readLinked({ apiAsyncParam, namespace, gameId, issueId, ticketBefore, session }: OfFeedback) {
  if (session)
    return once(fetchFeedback)({ apiAsyncParam, namespace, gameId, feedbackId: issueId, ...session })
  const unread: LinkedTicket = {
    third_party_issue_id: ticketBefore,
    third_party_issue_key: '',
    third_party_issue_url: '',
  }
  return right(unread)
}

const make = once(createTicket)
export const useCreateTicket = mutation(
  ticketWithLink<Parameters<typeof make>[0] & OfFeedback>({
    readLinked,
    make,
    addLink: once(addTicketWebLink),
  }),
  { ...freshErrors, gives: 'reply' },
)

const link = retried(linkTicketToFeedback)
const addWebLink = retried(addTicketWebLink)
type Link = Parameters<typeof link>[0] & OfFeedback
type WebLink = Omit<Parameters<typeof addWebLink>[0], 'thirdPartyTicketId'>
const linkUnlessReplaced = linkUnlessChanged<Link>(readLinked, link)

/**
 * Removes the link when called with a ticket of empty strings. A ticket that a colleague has linked in the meantime
 * stays.
 */
export const useUnlinkIssue = mutation(
  linkUnlessChanged<Link>(readLinked, once(linkTicketToFeedback)),
  freshErrors,
)

/** Links an existing ticket, in both directions. */
export const useLinkIssue = mutation(async (issue: Link & WebLink) => {
  const linked = await linkUnlessReplaced(issue)
  if (isLeft(linked)) return linked
  return addWebLink({ ...issue, thirdPartyTicketId: issue.ticket.id })
}, freshErrors)

/** The feedback service stores its own link to the project. It is updated even if the game's link couldn't be. */
export const useUpdateJiraBoard = mutation(async (board: Parameters<typeof storeBoard>[0]) => {
  const stored = await storeBoard(board)
  const kept = await once(updateThirdPartyGameConfig)(board)
  return isLeft(stored) ? stored : kept
}, freshErrors)
