/** Support tickets, with screenshots and videos. */
import { list, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { confidential } from '../../request/confidential.ts'

export const FilesTicketCodec = list(record({ filename: text }))

export const TicketCodec = record(
  {
    description: text,
    email: text,
    files: FilesTicketCodec,
    source_name: text,
    source_version: text,
    summary: text,
    /** The id of the current diagnostic session, or an empty string. */
    session_id: text,
  },
  'Ticket',
)
export type SupportTicket = TypeOf<typeof TicketCodec>

/** The upload address of each file. */
export const FilesTicketResponseCodec = confidential(list(record({ filename: text, upload_url: text })))

export const TicketResponseCodec = record({ files: FilesTicketResponseCodec, id: text }, 'TicketResponse')

export const TicketCommitResponseCodec = record({ created_jira_issue_page_url: text }, 'TicketCommitResponse')
