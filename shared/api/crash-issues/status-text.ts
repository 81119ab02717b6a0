import type { ThirdPartyIssueStatus } from '../tickets/records.ts'

interface IssueState {
  /** Of the linked ticket. Its name is empty without one. */
  ticketStatus: Pick<ThirdPartyIssueStatus, 'name'>
  isResolved: boolean
  isSnoozed: boolean
}

/** The state of an issue in a word: that of its ticket, if it has one, because members work in their tracker. */
export function getStatusText({ ticketStatus, isResolved, isSnoozed }: IssueState): string {
  if (ticketStatus.name) return ticketStatus.name
  if (isResolved) return 'resolved'
  return isSnoozed ? 'snoozed' : 'active'
}
