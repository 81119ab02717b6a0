/** Request bodies that the services for crashes, hitches and feedback share. */
import type { Ticket } from './records.ts'

/** Set the `value_…` field that matches the type. Dates and chosen options are sent as strings. */
export interface OtherFieldValue {
  key: string
  schema_type: string
  schema_items: string
  value_string?: string
  value_number?: number
  value_array_string?: string[]
  value_array_number?: number[]
}

export interface NewTicket {
  assigneeId?: string
  assigneeName?: string
  description?: string
  issueSummary?: string
  /** The id of the issue type. */
  issueType?: string
  labels?: string[]
  otherFields?: OtherFieldValue[]
  priorityId?: string
  projectId?: string
  attachmentFilenames?: string[]
  transitionId?: string
}

export const newTicketBody = (ticket: NewTicket) => ({
  assignee_id: ticket.assigneeId,
  assignee_name: ticket.assigneeName,
  description: ticket.description,
  issue_summary: ticket.issueSummary,
  issue_type: ticket.issueType,
  labels: ticket.labels,
  other_fields: ticket.otherFields,
  priority_id: ticket.priorityId,
  project_id: ticket.projectId,
  attachment_filenames: ticket.attachmentFilenames,
  transition_id: ticket.transitionId,
})

export interface WebLink {
  /** The address of an icon of 16 × 16 pixels. */
  webLinkIcon: string
  webLinkTitle: string
  webLinkUrl: string
}

export const webLinkBody = ({ webLinkIcon, webLinkTitle, webLinkUrl }: WebLink) => ({
  icon: { url16x16: webLinkIcon },
  title: webLinkTitle,
  url: webLinkUrl,
})

export interface TicketLink {
  ticket: Ticket
  platformId?: string
}

/** To unlink a ticket, pass one whose fields are all empty strings, without `platformId`. */
export const ticketLinkBody = ({ ticket, platformId }: TicketLink) => ({
  third_party_issue_id: ticket.id,
  third_party_issue_key: ticket.key,
  third_party_issue_url: ticket.url,
  third_party_platform_name: platformId,
})
