/*
 * Defines the two calls that open a support ticket and then commit it; the `id` in the first reply
 * fills `{ticketId}` in the second.
 */
import { operation } from '../operation/operation.ts'
import { TicketCommitResponseCodec, TicketResponseCodec } from './records.ts'
import type { SupportTicket } from './records.ts'

const TICKETS = 'diagnostic/namespaces/{namespace}/tickets'

export const postNewTicket = operation(`POST ${TICKETS}`, TicketResponseCodec, {
  body: ({ ticket }: { ticket: SupportTicket }) => ticket,
})

/** Call this after all the ticket's files have been uploaded. */
export const postCommitTicket = operation(`POST ${TICKETS}/{ticketId}/commits`, TicketCommitResponseCodec, {
  body: () => ({}),
})
