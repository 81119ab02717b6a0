/** Tickets in an issue tracker, which crashes and feedback are given in the same way. */
import { list, nullable, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'

/** The linked ticket's state in the tracker's workflow. */
export const ThirdPartyIssueStatusCodec = record(
  { color_name: text, description: text, name: text },
  'ThirdPartyIssueStatus',
)
export type ThirdPartyIssueStatus = TypeOf<typeof ThirdPartyIssueStatusCodec>

/** The ticket to which something is linked; empty texts without one. */
export const linkedTicketFields = {
  third_party_issue_id: text,
  third_party_issue_key: text,
  third_party_issue_url: text,
  third_party_platform_name: text,
  third_party_issue_status: ThirdPartyIssueStatusCodec,
}

/** An allowed or default value of a field. */
export const RequiredFieldGenericValueTypeCodec = record(
  { id: text, name: text },
  'RequiredFieldGenericValueType',
)

/** A field that an issue type has beyond the standard ones. */
export const ThirdPartyIssueOtherFieldIssueTypeCodec = record(
  {
    allowed_values: nullable(list(RequiredFieldGenericValueTypeCodec)),
    default_value: RequiredFieldGenericValueTypeCodec,
    key: text,
    name: text,
    /** The type of a list's items. */
    schema_items: text,
    /** Such as "array", "object", "string", "number" or "date". */
    schema_type: text,
  },
  'ThirdPartyIssueOtherFieldIssueType',
)
export type ThirdPartyIssueOtherFieldIssueType = TypeOf<typeof ThirdPartyIssueOtherFieldIssueTypeCodec>

export const TicketIssueTypeCodec = record(
  {
    id: text,
    description: text,
    name: text,
    /** The standard fields that the issue type offers. */
    applied_standard_field_keys: list(text),
    other_fields: nullable(list(ThirdPartyIssueOtherFieldIssueTypeCodec)),
    required_field_keys: list(text),
    required_fields: nullable(list(ThirdPartyIssueOtherFieldIssueTypeCodec)),
  },
  'TicketIssueType',
)
export type TicketIssueType = TypeOf<typeof TicketIssueTypeCodec>

/** A created ticket. */
export const TicketCodec = record({ id: text, key: text, url: text }, 'Ticket')
export type Ticket = TypeOf<typeof TicketCodec>

/** A ticket found by a search. */
export const JiraTicketCodec = record({ id: text, key: text, url: text, summary: text }, 'JiraTicket')
export type JiraTicket = TypeOf<typeof JiraTicketCodec>
