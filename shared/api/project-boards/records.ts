/** Projects of an issue tracker, and what an issue in them can be given. Field names are the tracker's own. */
import { list, number, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'

export const ProjectCodec = record({ id: text, key: text, name: text }, 'Project')
export type Project = TypeOf<typeof ProjectCodec>

/** A status that an issue can be moved to; issue requests send its id as their transition. */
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

/** A fix version as requests for a crash's issue name it. */
export const JiraFixVersionsCodec = record({ id: text }, 'JiraFixVersions')
export type JiraFixVersions = TypeOf<typeof JiraFixVersionsCodec>

/** A link to another issue, whose key stands on one side; the other side's key is the empty text. */
export const JiraIssueLinkTypeCodec = record(
  { inward: text, inward_issue_key: text, name: text, outward: text, outward_issue_key: text },
  'JiraIssueLinkType',
)
export type JiraIssueLinkType = TypeOf<typeof JiraIssueLinkTypeCodec>
