/**
 * Creates and links tickets. A crash or a player's feedback has only one ticket, so a ticket that a colleague has
 * linked in the meantime stays.
 */
import type { Feedback } from '../../../../shared/api/feedback/records.ts'
import type { Ticket } from '../../../../shared/api/tickets/records.ts'
import type { WebLink } from '../../../../shared/api/tickets/requests.ts'
import { isLeft, right } from '../../../../shared/core/result.ts'
import { isAnswerLost } from '../../../../shared/request/failures.ts'
import { actIfStill } from '../../../foundation/backend/backend.ts'
import type { BackendCall, Caller } from '../../../foundation/backend/backend.ts'

/** What earlier attempts have already done. The form keeps it between attempts. */
export interface BegunTicket {
  ticket?: Ticket
  /** A ticket was requested, but the reply was lost. */
  isUnanswered?: boolean
}

export interface LinkBack extends Caller, WebLink {
  namespace: string
  gameId: string
  platformId: string
}

/** The ticket of a crash or feedback. All strings are empty when there is none. */
export type LinkedTicket = Pick<
  Feedback,
  'third_party_issue_id' | 'third_party_issue_key' | 'third_party_issue_url'
>

export interface SeenTicket {
  /** The id of the ticket that was linked when the form opened. */
  ticketBefore: string
}

interface TicketCalls<NewTicket> {
  readLinked: BackendCall<NewTicket, LinkedTicket>
  make: BackendCall<NewTicket, Ticket>
  addLink: BackendCall<LinkBack & { thirdPartyTicketId: string }, unknown>
}

/**
 * Creates a ticket, then adds a link from it to the crash or feedback. If only the link fails, the whole call fails,
 * but the next attempt reuses the ticket instead of creating a second one.
 */
export const ticketWithLink =
  <NewTicket>({
    readLinked,
    make,
    addLink,
  }: TicketCalls<NewTicket>): BackendCall<
    NewTicket & LinkBack & SeenTicket & { begun: BegunTicket },
    Ticket
  > =>
  async ({ begun, ...ticket }) => {
    const asked = ticket as unknown as NewTicket & LinkBack & SeenTicket
    if (!begun.ticket) {
      const made = await actIfStill({
        read: () => readLinked(asked),
        isStill: (now) => now.third_party_issue_id === asked.ticketBefore || begun.isUnanswered === true,
        async act({ third_party_issue_id: id, third_party_issue_key: key, third_party_issue_url: url }) {
          // The reply to the last attempt was lost, but the ticket exists.
          if (id !== asked.ticketBefore) return right({ id, key, url })
          const answer = await make(asked)
          begun.isUnanswered = isLeft(answer) && isAnswerLost(answer.left)
          return answer
        },
      })
      if (isLeft(made)) return made
      begun.ticket = made.right
    }
    const linked = await addLink({ ...asked, thirdPartyTicketId: begun.ticket.id })
    return isLeft(linked) ? linked : right(begun.ticket)
  }

/** Links an existing ticket, unless a colleague has linked another one in the meantime. */
export const linkUnlessChanged =
  <Link extends { ticket: Ticket }>(
    readLinked: BackendCall<Link, LinkedTicket>,
    link: BackendCall<Link, unknown>,
  ): BackendCall<Link & SeenTicket, unknown> =>
  (asked) =>
    actIfStill({
      read: () => readLinked(asked),
      isStill: ({ third_party_issue_id: id }) => id === asked.ticketBefore || id === asked.ticket.id,
      act: ({ third_party_issue_id: id }) =>
        id === asked.ticket.id ? Promise.resolve(right(null)) : link(asked),
    })
