/** The form for a new ticket, and the request that is made from it. */
import type {
  JiraAssignee,
  JiraFixVersionsResponse,
  JiraIssueLinkType,
  JiraIssueLinkTypesResponse,
  JiraPriority,
  JiraStatus,
} from '../../../shared/api/project-boards/records.ts'
import type {
  JiraTicket,
  ThirdPartyIssueOtherFieldIssueType as CustomField,
  TicketIssueType,
} from '../../../shared/api/tickets/records.ts'
import type { OtherFieldValue } from '../../../shared/api/tickets/requests.ts'

/** An option of a field. Either the tracker offers it, or the member has typed it. */
export interface FieldChoice {
  label: string
  value: string
}

/** The current value of a field's input. */
export type FieldEntry = string | readonly FieldChoice[]

/** One direction of a link between tickets, such as "blocks" or "is blocked by". */
export interface LinkDirection {
  text: string
  type: JiraIssueLinkTypesResponse
}

export interface TicketForm {
  /** Null until the member changes it. */
  summary: string | null
  /** Null for the first type, until the member chooses one. */
  issueTypeId: string | null
  status: JiraStatus | null
  labels: readonly string[]
  priority: JiraPriority | null
  assignee: JiraAssignee | null
  fixVersions: readonly JiraFixVersionsResponse[]
  linkDirection: LinkDirection | null
  /** The existing ticket to link to, either in place of a new one or from the new one. */
  ticket: JiraTicket | null
  /** By the key of the field. */
  entries: Readonly<Record<string, FieldEntry>>
}

/** Resets everything that is only valid within one project. */
export const nothingOfProject = {
  issueTypeId: null,
  status: null,
  priority: null,
  assignee: null,
  fixVersions: [],
  linkDirection: null,
  entries: {},
} satisfies Partial<TicketForm>

export const emptyForm: TicketForm = { ...nothingOfProject, summary: null, labels: [], ticket: null }

const CONTROLS = ['string', 'number', 'date', 'object', 'array'] as const
type ControlKind = (typeof CONTROLS)[number]

/** Required fields come first. Fields of other kinds have no input and are not sent. */
export function customFieldsOf(type: TicketIssueType) {
  const listed = (fields: readonly CustomField[] | null, isRequired: boolean) =>
    (fields ?? []).flatMap((field) => {
      const kind = CONTROLS.find((name) => name === field.schema_type)
      return kind ? [{ field, kind, isRequired }] : []
    })
  return [...listed(type.required_fields, true), ...listed(type.other_fields, false)]
}

const isOfObjects = ({ schema_type: type, schema_items: items }: CustomField): boolean =>
  type === 'object' || (type === 'array' && items === 'object')

/** A choice without options can't be filled in. */
export const isUnconfigured = (field: CustomField): boolean =>
  isOfObjects(field) && (field.allowed_values ?? []).length === 0

/** Members may add their own values to a list of texts or numbers. */
export const isCreatable = ({ schema_type: type, schema_items: items }: CustomField): boolean =>
  type === 'array' && (items === 'string' || items === 'number')

export function entryOf(field: CustomField, kind: ControlKind, entries: TicketForm['entries']) {
  const entered = entries[field.key]
  const { id, name } = field.default_value
  if (entered !== undefined || name === '') return entered
  return kind === 'object' || kind === 'array' ? [{ label: name, value: id }] : name
}

/** Converts the calendar's format, such as "21/12/26". A default value of the tracker may already be in ISO format. */
export function toIsoDay(day: string): string {
  const [, date, month, year] = /^(\d\d)\/(\d\d)\/(\d\d)$/.exec(day) ?? []
  return year === undefined ? day.slice(0, 10) : `20${year}-${month}-${date}`
}

/** Null for an empty number, which would otherwise be sent as 0. */
export function toFieldValue(field: CustomField, entry: FieldEntry): OtherFieldValue | null {
  const { key, schema_type, schema_items } = field
  const named = { key, schema_type, schema_items }
  if (typeof entry === 'string') {
    if (schema_type === 'date') return { ...named, value_string: toIsoDay(entry) }
    if (schema_type !== 'number') return { ...named, value_string: entry }
    const number = Number(entry)
    return entry.trim() === '' || Number.isNaN(number) ? null : { ...named, value_number: number }
  }
  const values = entry.map(({ value }) => value)
  if (schema_type === 'object') return { ...named, value_string: values[0] ?? '' }
  return schema_items === 'number'
    ? { ...named, value_array_number: values.map(Number) }
    : { ...named, value_array_string: values }
}

/** The other ticket's key goes to the side of the link whose text was chosen. */
export function makeIssueLink({ linkDirection, ticket }: TicketForm): Partial<JiraIssueLinkType> | null {
  if (!ticket) return null
  if (!linkDirection) return { inward_issue_key: ticket.key, outward_issue_key: '' }
  const { inward, outward, name } = linkDirection.type
  const isInward = linkDirection.text === inward
  return {
    inward,
    outward,
    name,
    inward_issue_key: isInward ? ticket.key : '',
    outward_issue_key: isInward ? '' : ticket.key,
  }
}

/** The part of the request that comes from the form. Empty fields are left out. */
export function makeTicket(form: TicketForm, type: TicketIssueType, summary: string, projectId: string) {
  const { labels, status, priority, assignee, fixVersions, entries } = form
  const issueLink = makeIssueLink(form)
  return {
    issueSummary: summary,
    issueType: type.id,
    projectId,
    labels: [...labels],
    otherFields: customFieldsOf(type).flatMap(({ field, kind }) => {
      const entry = entryOf(field, kind, entries)
      return (entry !== undefined && toFieldValue(field, entry)) || []
    }),
    fixVersions: fixVersions.map(({ id }) => ({ id })),
    ...(status && { transitionId: status.id }),
    ...(priority && { priorityId: priority.id }),
    ...(assignee && { assigneeId: assignee.accountId, assigneeName: assignee.name }),
    ...(issueLink && { issueLinks: [issueLink] }),
  }
}
export type TicketDraft = ReturnType<typeof makeTicket>
