import type { Ticket } from '../../../../shared/api/tickets/records.ts'
import type { WebLink } from '../../../../shared/api/tickets/requests.ts'
import { isLeft, right } from '../../../../shared/core/result.ts'
import type { BackendCall, Caller } from '../../../foundation/backend/backend.ts'

/** What an earlier try has made already. A form keeps it from one try to the next. */
export interface BegunTicket {
  ticket?: Ticket
}

export interface LinkBack extends Caller, WebLink {
  namespace: string
  gameId: string
  platformId: string
}

/**
 * Makes a ticket and links it back to what it is about. Without that link it counts as failed, though it stands in the
 * tracker: the next try only links it, instead of making a second one.
 */
export const ticketWithLink =
  <NewTicket>(
    make: BackendCall<NewTicket, Ticket>,
    addLink: BackendCall<LinkBack & { thirdPartyTicketId: string }, unknown>,
  ): BackendCall<NewTicket & LinkBack & { begun: BegunTicket }, Ticket> =>
  async ({ begun, ...ticket }) => {
    const asked = ticket as unknown as NewTicket & LinkBack
    if (!begun.ticket) {
      const made = await make(asked)
      if (isLeft(made)) return made
      begun.ticket = made.right
    }
    const linked = await addLink({ ...asked, thirdPartyTicketId: begun.ticket.id })
    return isLeft(linked) ? linked : right(begun.ticket)
  }
