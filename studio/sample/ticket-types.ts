/** The ticket types and fields of a tracker that a team has customised for years. */
import type { ThirdPartyIssueOtherFieldIssueType as Field } from '../../shared/api/tickets/records.ts'
import { issueType, trackerOf } from '../world/tracker.ts'
import type { World } from '../world/world.ts'

const field = (key: string, name: string, schema_type: string, options: Partial<Field> = {}): Field => ({
  key,
  name,
  schema_type,
  schema_items: '',
  allowed_values: null,
  default_value: { id: '', name: '' },
  ...options,
})

const choices = (...names: string[]) => names.map((name, at) => ({ id: String(at + 1), name }))

export function fillTicketTypes(world: World): void {
  const { issueTypes, linkTypes } = trackerOf(world)
  linkTypes.push({
    id: '5',
    name: 'Cause, in part',
    inward: 'comes, in part, from',
    outward: 'leads to vers. 2',
  })
  issueTypes.push(
    issueType(10_003, 'Story', {
      applied_standard_field_keys: [
        'summary',
        'description',
        'status',
        'labels',
        'priority',
        'assignee',
        'fixVersions',
        'issuelinks',
        'attachment',
      ],
      required_field_keys: ['summary', 'priority'],
      required_fields: [
        field('customfield_1', 'Player sees', 'string', {
          default_value: { id: '', name: 'A black screen' },
        }),
        field('customfield_2', 'Severity', 'object', {
          allowed_values: choices('Blocker', 'Annoyance'),
          default_value: { id: '2', name: 'Annoyance' },
        }),
      ],
      other_fields: [
        field('customfield_3', 'Players affected', 'number'),
        field('customfield_4', 'Needed by', 'date'),
        field('customfield_5', 'Teams', 'array', {
          schema_items: 'object',
          allowed_values: choices('Engine', 'Gameplay', 'Art'),
        }),
        field('customfield_6', 'Keywords', 'array', { schema_items: 'string' }),
        field('customfield_7', 'Reviewer', 'user'),
      ],
    }),
    issueType(10_004, 'Sub-task'),
    issueType(10_005, 'Certification report', {
      required_fields: [field('customfield_8', 'Requirement', 'object')],
    }),
  )
}
