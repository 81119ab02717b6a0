/*
 * Supplies the blank status and ticket fields for new crashes and feedback. Both are functions, so
 * each issue gets its own object and changing one leaves the others alone.
 */
import type { IssueStatus } from '../../shared/api/crash-issues/records.ts'
import type { LinkedTicketRow } from './rows.ts'

/** The state of a new crash issue or new feedback. */
export const openIssue = (): IssueStatus => ({
  archive: false,
  assign: '',
  ignore: false,
  resolve: '',
  resolution: '',
  is_resolved: false,
  is_snoozed: false,
  resolved_on_game_version_id: '',
  snoozed_current_number_occurrence: 0,
  snoozed_until_occurrence: 0,
  snoozed_until_time: '',
})

/**
 * The nested status object is new on each call too.
 */
export const noTicket = (): LinkedTicketRow => ({
  third_party_issue_id: '',
  third_party_issue_key: '',
  third_party_issue_url: '',
  third_party_platform_name: '',
  third_party_project_name: '',
  third_party_issue_status: { color_name: '', description: '', name: '' },
})
