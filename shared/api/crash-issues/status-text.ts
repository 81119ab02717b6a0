import type { ThirdPartyIssueStatus } from '../tickets/records.ts'

interface IssueState {
  /** The status of the linked ticket. Its name is empty without a ticket. */
  ticketStatus: Pick<ThirdPartyIssueStatus, 'name'>
  isResolved: boolean
  isSnoozed: boolean
}

/** The issue's status as shown. A linked ticket's status comes first, because members work in their tracker. */
export function getStatusText({ ticketStatus, isResolved, isSnoozed }: IssueState): string {
  if (ticketStatus.name) return ticketStatus.name
  if (isResolved) return 'resolved'
  return isSnoozed ? 'snoozed' : 'active'
}
