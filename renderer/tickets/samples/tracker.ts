/** The responses of a tracker for the gallery. One of its ticket types has every kind of field. */
import type { CrashEvent } from '../../../shared/api/crash-events/records.ts'
import type { Issue } from '../../../shared/api/crash-issues/records.ts'
import type { Game } from '../../../shared/api/games/records.ts'

/**
 * The cast allows the other fields of a game to be missing; the response under '/games/harbor'
 * adds more of them. That key contains this id, and the project id also appears under '/projects',
 * so each pair has to change together.
 */
export const sampleGame = {
  id: 'harbor',
  name: 'Harbor Lights',
  description: '',
  third_party_project_id: '10001',
  third_party_project_name: 'Game bugs',
} as Game

/**
 * The key and the url are filled in while the ticket's id is empty. The message has no line break,
 * so it stays as it is in a summary.
 */
export const crashIssue = {
  issue_id: 'hull',
  exception_message: 'Assertion failed: hull->IsDocked()',
  third_party_issue_id: '',
  third_party_issue_key: 'GAME-12',
  third_party_issue_url: 'https://tracker.example/browse/GAME-12',
} as Issue

/**
 * The build's name stands in both game_version and build_name, because previewCrash reads the
 * first and describeCrash the second. With equal values the preview and the full description name
 * the same build.
 */
export const sampleCrashEvent = {
  event_id: 'event',
  game_version_id: 'version',
  game_version_name: '0.9.2',
  game_version: 'harbour-4821',
  build_id: 'build',
  build_name: 'harbour-4821',
  callstacks: [{ function: 'UHull::Dock', location: 'Hull.cpp', line_number: 118 }],
} as CrashEvent

/**
 * The name doubles as the id, so two sites need different names: a choice between them goes by id.
 */
export const site = (name: string) => ({ id: name, name, url: `https://${name.toLowerCase()}.example` })
const resources = { selectedResource: site('Tracker'), accessibleResources: [site('Tracker')] }

/**
 * One object is shared as the default of each field, so it must not be changed in place.
 */
const none = { id: '', name: '' }
/**
 * Without allowed values the result is null, not an empty list. 'Severity' gets [{ id: 'Blocker',
 * name: 'Blocker' }, { id: 'Annoyance', name: 'Annoyance' }], while 'Requirement' is an object
 * with nothing to choose from.
 */
const field = (name: string, schema_type: string, schema_items = '', allowed: string[] | null = null) => ({
  key: name,
  name,
  schema_type,
  schema_items,
  allowed_values: allowed && allowed.map((value) => ({ id: value, name: value })),
  default_value: none,
})
/**
 * The given fields are spread last, so they replace the defaults: 'Story' swaps the three standard
 * fields for its own, and 'Certification report' keeps them.
 */
const issueType = (name: string, fields: object = {}) => ({
  id: name,
  name,
  description: '',
  applied_standard_field_keys: ['summary', 'description', 'priority'],
  required_field_keys: ['summary'],
  required_fields: null,
  other_fields: null,
  ...fields,
})
/**
 * Split at the spaces into nine keys, so no key may contain a space.
 */
const everyField = 'summary description status labels priority assignee fixVersions issuelinks attachment'

/** By the end of the request's path. */
export const answers = {
  '/projects': [{ id: '10001', key: 'GAME', name: 'Game bugs' }],
  '/games/harbor': {
    ...sampleGame,
    updated_at: '',
    created_at: '',
    organization: { created_at: '', deleted_at: null, id: '', name: '', namespace: '', updated_at: '' },
    game_setup_id: null,
    deleted_at: null,
    organization_id: '',
    external_game_id: '',
    third_party_platform_name: 'atlassian',
    third_party_resolved_status: null,
    third_party_active_status: null,
    is_default: false,
  },
  '/issuetypes': [
    issueType('Story', {
      applied_standard_field_keys: everyField.split(' '),
      required_fields: [
        field('Player sees', 'string'),
        field('Severity', 'object', '', ['Blocker', 'Annoyance']),
      ],
      other_fields: [
        field('Players affected', 'number'),
        field('Needed by', 'date'),
        field('Teams', 'array', 'object', ['Engine', 'Art']),
        field('Keywords', 'array', 'string'),
      ],
    }),
    issueType('Certification report', { required_fields: [field('Requirement', 'object')] }),
  ],
  '/transitions': [{ id: '11', color_name: '', name: 'To do' }],
  '/priorities': [{ id: '1', name: 'High', statusColor: '', description: '', iconUrl: '' }],
  '/labels': { startAt: 0, total: 1, values: ['regression'] },
  '/fix-versions': [{ id: '7', name: '1.0', description: '' }],
  '/issue-link-types': [{ id: '3', name: 'Blocks', inward: 'is blocked by', outward: 'blocks' }],
  '/files': { files: [{ name: 'Harbor.log', content_type: '', download_url: 'https://files.example/log' }] },
  '/issues': [{ id: '20012', key: 'GAME-12', summary: 'Hulls are released too early', url: '' }],
  '/resources': resources,
  '/versions': { data: [], paging: { first: '', last: '', next: '', previous: '' }, total_data: 0 },
}
