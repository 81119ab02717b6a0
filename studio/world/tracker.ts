/** The studio's issue tracker, with the data that the backend's services provide about it. */
import type { TicketIssueType } from '../../shared/api/tickets/records.ts'
import { perWorld } from './world.ts'
import type { World } from './world.ts'

export interface TrackerIssue {
  id: string
  key: string
  summary: string
  url: string
}

/**
 * `fields` is spread last, so it can replace any default, even the id and the name.
 */
export const issueType = (id: number, name: string, fields: Partial<TicketIssueType> = {}) => ({
  id: String(id),
  name,
  description: '',
  applied_standard_field_keys: ['summary', 'description', 'assignee', 'labels', 'priority'],
  required_field_keys: ['summary'],
  required_fields: null,
  other_fields: null,
  ...fields,
})

/**
 * The data is made when a world first asks for it, and the same object is returned afterwards, so
 * issues pushed into it stay. Priorities take their colours by position, so the two lists must
 * keep the same length and order.
 */
export const trackerOf = perWorld((world) => ({
  projects: [
    { id: '10001', key: 'GAME', name: 'Game bugs' },
    { id: '10002', key: 'TOOL', name: 'Tools' },
  ],
  statuses: [
    { id: '11', color_name: 'blue-gray', name: 'To do' },
    { id: '21', color_name: 'yellow', name: 'In progress' },
    { id: '31', color_name: 'green', name: 'Done' },
  ],
  priorities: ['High', 'Medium', 'Low'].map((name, at) => ({
    id: String(at + 1),
    name,
    statusColor: ['#A61D24', '#B45309', '#15803D'][at]!,
    description: '',
    iconUrl: '',
  })),
  labels: ['art', 'performance', 'regression'],
  fixVersions: [{ id: '7', name: '1.0', description: 'The first public release' }],
  linkTypes: [
    { id: '3', name: 'Blocks', inward: 'is blocked by', outward: 'blocks' },
    { id: '4', name: 'Duplicate', inward: 'is duplicated by', outward: 'duplicates' },
  ],
  issueTypes: [issueType(10_001, 'Bug'), issueType(10_002, 'Task')] as TicketIssueType[],
  issues: [] as TrackerIssue[],
  address: `https://${world.namespace}.tracker.example`,
}))

export function addIssue(world: World, summary: string, projectId?: string): TrackerIssue {
  const { projects, issues, address } = trackerOf(world)
  // An unknown or missing project id selects the first project, `GAME`.
  const project = projects.find(({ id }) => id === projectId) ?? projects[0]!
  // All projects share one count. A first issue in `GAME` and a second in `TOOL` become GAME-1 and
  // TOOL-2, with the ids 20001 and 20002. The number comes from the length of the list, so taking
  // issues out of it would make numbers repeat.
  const number = issues.length + 1
  const key = `${project.key}-${number}`
  const issue = { id: String(20_000 + number), key, summary, url: `${address}/browse/${key}` }
  issues.push(issue)
  return issue
}
