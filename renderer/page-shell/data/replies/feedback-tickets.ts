/** Tickets about players' feedback. The hooks for crashes have the same names, in a file of their own. */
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
  /** Where the feedback comes from. Without it, nobody can read which ticket the feedback has. */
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

/** Takes a ticket of empty texts, and leaves one that a colleague has linked meanwhile. */
export const useUnlinkIssue = mutation(
  linkUnlessChanged<Link>(readLinked, once(linkTicketToFeedback)),
  freshErrors,
)

/** Links a ticket that exists, in both directions. */
export const useLinkIssue = mutation(async (issue: Link & WebLink) => {
  const linked = await linkUnlessReplaced(issue)
  if (isLeft(linked)) return linked
  return addWebLink({ ...issue, thirdPartyTicketId: issue.ticket.id })
}, freshErrors)

/** The feedback service keeps a link to the project of its own. It gets it also when the game's could not be stored. */
export const useUpdateJiraBoard = mutation(async (board: Parameters<typeof storeBoard>[0]) => {
  const stored = await storeBoard(board)
  const kept = await once(updateThirdPartyGameConfig)(board)
  return isLeft(stored) ? stored : kept
}, freshErrors)
