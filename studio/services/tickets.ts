/** Tickets in the studio's issue tracker for crashes and feedback, and the links between them. */
import { optional, record, text } from '../../shared/core/codec.ts'
import { contains } from '../http/filters.ts'
import { bodyOf, errorCodes, existing, onlyFor, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { feedbackOf } from '../world/feedback.ts'
import { noTicket } from '../world/issue-state.ts'
import { contributors } from '../world/roles.ts'
import type { LinkedTicketRow } from '../world/rows.ts'
import { addIssue, trackerOf } from '../world/tracker.ts'
import { perWorld } from '../world/world.ts'

/** The hub's pages that each ticket links to, by ticket id. */
export const webLinksOf = perWorld(() => new Map<string, string[]>())

type GameCall = Call<'namespace' | 'gameId' | 'platformId'>

/**
 * The same base serves two shapes of address. In most routes the platform follows the game, but
 * the routes that create a ticket name the platform last, after the crash event or the feedback,
 * so they build on this shorter base.
 */
const crashes = '/crashreporter/namespaces/{namespace}/games/{gameId}'
const crashTracker = `${crashes}/thirdpartyplatforms/{platformId}`
const feedback = '/feedback/namespaces/{namespace}/games/{gameId}'
const feedbackTracker = `${feedback}/thirdpartyplatforms/{platformId}`

/**
 * Crash routes and feedback routes mirror each other and work on the same tracker of the world, so
 * an issue created from a crash is also found by a search under the feedback address. Lists are
 * computed from the tracker on each request, which leaves the two cache routes with nothing to do.
 */
export const tickets = defineService('tickets', {
  [`GET ${crashTracker}/issuetypes`]: ({ world }) => trackerOf(world).issueTypes,
  [`GET ${feedbackTracker}/issuetypes`]: ({ world }) => trackerOf(world).issueTypes,

  [`POST ${crashes}/issues/{issueId}/events/{eventId}/thirdpartyplatforms/{platformId}`]: onlyFor(
    contributors,
    (call) => {
      const { issueId, eventId, gameId } = call.path
      // All three ids must fit the same row. An event id that belongs to another issue, or an
      // issue of another game, finds nothing, and the request ends before a ticket is created.
      const crash = call.world.crashes.find(
        (row) =>
          row.issueId === issueId && row.gameId === gameId && row.events.some(({ id }) => id === eventId),
      )
      // A crash keeps its link fields in a nested ticket object, while a feedback row carries them
      // itself. This is why the crash route passes on a part of the row and the feedback route
      // passes the whole row.
      return createTicket(call, existing(crash, 'crash').ticket)
    },
  ),
  [`POST ${feedback}/feedbacks/{feedbackId}/thirdpartyplatforms/{platformId}`]: onlyFor(
    contributors,
    (call) => {
      const { feedbackId, gameId } = call.path
      const row = feedbackOf(call.world).find(({ id, game_id }) => id === feedbackId && game_id === gameId)
      return createTicket(call, existing(row, 'feedback'))
    },
  ),

  [`POST ${crashTracker}/tickets/{ticketId}/remotelinks`]: onlyFor(contributors, addWebLink),
  [`POST ${feedbackTracker}/tickets/{ticketId}/remotelinks`]: onlyFor(contributors, addWebLink),

  [`GET ${crashTracker}/issues`]: (call) => search(call),
  [`GET ${crashTracker}/projects/{projectKey}/issues`]: (call) => search(call, `${call.path.projectKey}-`),
  [`GET ${feedbackTracker}/feedbacks`]: (call) => search(call),

  'DELETE /crashreporter/namespace/{namespace}/thirdpartyplatforms/{platformId}/caches': () => undefined,
  'DELETE /feedback/namespace/{namespace}/thirdpartyplatforms/{platformId}/caches': () => undefined,
})

/** Creates a ticket and links it to its crash or feedback. */
function createTicket(call: GameCall, link: LinkedTicketRow) {
  // The issue type and the project are ids and not names. Both are looked up below before the
  // tracker is changed, so a refused request leaves no issue behind.
  const body = bodyOf(
    call,
    record({ issue_summary: text, issue_type: text, project_id: text, transition_id: optional(text) }),
  )
  const { projects, statuses, issueTypes } = trackerOf(call.world)
  if (!issueTypes.some(({ id }) => id === body.issue_type)) {
    return refuse(400, errorCodes.validation, `there is no issue type ${body.issue_type}`)
  }
  const project = existing(
    projects.find(({ id }) => id === body.project_id),
    'project',
  )
  // From here on the request changes data. The issue is added first because its id, key and
  // address are what the link stores.
  const { id, key, url } = addIssue(call.world, body.issue_summary, project.id)
  // This must run before the status is written below, since setTicket resets the status to its own
  // default and would overwrite the chosen one.
  setTicket(link, { id, key, url }, call.path.platformId, project.name)
  // A missing or unknown transition id falls back to the first status in the tracker's list. The
  // list must therefore have at least one entry, or taking the fields apart fails.
  const { color_name, name } = statuses.find((status) => status.id === body.transition_id) ?? statuses[0]!
  link.third_party_issue_status = { color_name, name, description: '' }
  return { id, key, url }
}

/**
 * The body must have a title and an icon to be accepted, but only the address is stored. The
 * result of the ticket lookup is not used: it is there to stop the request for an unknown ticket
 * before an entry is made in the map.
 */
function addWebLink(call: Call<'ticketId'>): void {
  const { url } = bodyOf(call, record({ title: text, url: text, icon: record({ url16x16: text }) }))
  const { ticketId } = call.path
  existing(
    trackerOf(call.world).issues.find(({ id }) => id === ticketId),
    'ticket',
  )
  const links = webLinksOf(call.world)
  // The first link of a ticket starts from an empty list. Links stay in the order in which they
  // came, and the same address sent twice is kept twice.
  links.set(ticketId, [...(links.get(ticketId) ?? []), url])
}

/**
 * The empty default for the key start fits every key, so searches without a project see all
 * issues. The project route passes the key with a hyphen: "AB-" finds "AB-7" but not "ABC-7". The
 * query is compared with the key and the summary joined by a space.
 */
const search = ({ world, query }: Call, keyStart = '') =>
  trackerOf(world).issues.filter(
    ({ key, summary }) => key.startsWith(keyStart) && contains(`${key} ${summary}`, query['query']),
  )

/**
 * The three issue fields are required even when a link is removed. In that case the id is sent as
 * an empty text and not left out.
 */
const LinkCodec = record({
  third_party_issue_id: text,
  third_party_issue_key: text,
  third_party_issue_url: text,
  third_party_platform_name: optional(text),
})

/** Links the crash or feedback to an existing ticket. An empty ticket id removes the link. */
export function linkTicket(call: Call, link: LinkedTicketRow): void {
  const body = bodyOf(call, LinkCodec)
  const { third_party_issue_id: id, third_party_issue_key: key, third_party_issue_url: url } = body
  const { projects } = trackerOf(call.world)
  // The project is not in the body, so it is derived from the key: "AB-12" belongs to the project
  // whose key is "AB". The hyphen keeps "ABC-12" out of it. A key that fits no project gives an
  // empty project name.
  const project = projects.find((other) => key.startsWith(`${other.key}-`))?.name ?? ''
  // The old link is cleared first in both cases. With an empty id the function stops there, and
  // otherwise setTicket fills the fields again.
  Object.assign(link, noTicket())
  if (id !== '') setTicket(link, { id, key, url }, body.third_party_platform_name ?? '', project)
}

/**
 * Changes the given row in place and starts every link with the status "To do". createTicket
 * replaces that status right afterwards, while linkTicket leaves it as it is.
 */
export function setTicket(
  link: LinkedTicketRow,
  { id, key, url }: { id: string; key: string; url: string },
  platform: string,
  project: string,
): void {
  Object.assign(link, {
    third_party_issue_id: id,
    third_party_issue_key: key,
    third_party_issue_url: url,
    third_party_platform_name: platform,
    third_party_project_name: project,
    third_party_issue_status: { color_name: 'blue-gray', description: '', name: 'To do' },
  })
}
