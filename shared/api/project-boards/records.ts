/**
 * Projects of an issue tracker, and the values that an issue in them can have. Field names are those of the tracker.
 */
import { list, number, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'

export const ProjectCodec = record({ id: text, key: text, name: text }, 'Project')
export type Project = TypeOf<typeof ProjectCodec>

/** A status that an issue can change to. Requests send its id as `transition_id`. */
export const JiraStatusCodec = record({ id: text, color_name: text, name: text }, 'JiraStatus')
export type JiraStatus = TypeOf<typeof JiraStatusCodec>

export const JiraPriorityCodec = record(
  { id: text, name: text, statusColor: text, description: text, iconUrl: text },
  'JiraPriority',
)
export type JiraPriority = TypeOf<typeof JiraPriorityCodec>

export const JiraAssigneeCodec = record(
  {
    accountId: text,
    accountType: text,
    name: text,
    emailAddress: text,
    displayName: text,
    avatarUrls: record({ '48x48': text, '24x24': text, '16x16': text, '32x32': text }),
  },
  'JiraAssignee',
)
export type JiraAssignee = TypeOf<typeof JiraAssigneeCodec>

/** One page of labels. */
export const JiraLabelCodec = record({ startAt: number, total: number, values: list(text) }, 'JiraLabel')

export const JiraFixVersionsResponseCodec = record(
  { description: text, id: text, name: text },
  'JiraFixVersionsResponse',
)
export type JiraFixVersionsResponse = TypeOf<typeof JiraFixVersionsResponseCodec>

export const JiraIssueLinkTypesResponseCodec = record(
  { id: text, inward: text, name: text, outward: text },
  'JiraIssueLinkTypesResponse',
)
export type JiraIssueLinkTypesResponse = TypeOf<typeof JiraIssueLinkTypesResponseCodec>

/** A fix version in the request for a new ticket. */
export const JiraFixVersionsCodec = record({ id: text }, 'JiraFixVersions')
export type JiraFixVersions = TypeOf<typeof JiraFixVersionsCodec>

/**
 * A link between the new ticket and another issue. Only one of the two keys is set, depending on the direction. The
 * other one is an empty string.
 */
export const JiraIssueLinkTypeCodec = record(
  { inward: text, inward_issue_key: text, name: text, outward: text, outward_issue_key: text },
  'JiraIssueLinkType',
)
export type JiraIssueLinkType = TypeOf<typeof JiraIssueLinkTypeCodec>
