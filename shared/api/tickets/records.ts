/** Tickets in an issue tracker, as the services for crashes and feedback return them. */
import { list, nullable, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'

/** The status of the linked ticket in the tracker. */
export const ThirdPartyIssueStatusCodec = record(
  { color_name: text, description: text, name: text },
  'ThirdPartyIssueStatus',
)
export type ThirdPartyIssueStatus = TypeOf<typeof ThirdPartyIssueStatusCodec>

/** The linked ticket. All fields are empty strings when there is none. */
export const linkedTicketFields = {
  third_party_issue_id: text,
  third_party_issue_key: text,
  third_party_issue_url: text,
  third_party_platform_name: text,
  third_party_issue_status: ThirdPartyIssueStatusCodec,
}

/** An allowed value or the default value of a ticket field. */
export const RequiredFieldGenericValueTypeCodec = record(
  { id: text, name: text },
  'RequiredFieldGenericValueType',
)

/** An additional field of an issue type, such as a custom field. */
export const ThirdPartyIssueOtherFieldIssueTypeCodec = record(
  {
    allowed_values: nullable(list(RequiredFieldGenericValueTypeCodec)),
    default_value: RequiredFieldGenericValueTypeCodec,
    key: text,
    name: text,
    /** The type of the items when the field is an array. */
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
    /** The keys of the standard fields that this issue type has. */
    applied_standard_field_keys: list(text),
    other_fields: nullable(list(ThirdPartyIssueOtherFieldIssueTypeCodec)),
    required_field_keys: list(text),
    required_fields: nullable(list(ThirdPartyIssueOtherFieldIssueTypeCodec)),
  },
  'TicketIssueType',
)
export type TicketIssueType = TypeOf<typeof TicketIssueTypeCodec>

/** A new ticket. */
export const TicketCodec = record({ id: text, key: text, url: text }, 'Ticket')
export type Ticket = TypeOf<typeof TicketCodec>

/** A ticket in search results. */
export const JiraTicketCodec = record({ id: text, key: text, url: text, summary: text }, 'JiraTicket')
export type JiraTicket = TypeOf<typeof JiraTicketCodec>
