/** Crashes grouped by cause: their lists, details and neighbours, and the team's decisions on them. */
import { boolean, list, optional, record, text } from '../../shared/core/codec.ts'
import { contains, sorted } from '../http/filters.ts'
import { bodyOf, existing, onlyFor, cutPage, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { contributors } from '../world/roles.ts'
import type { Crash } from '../world/rows.ts'
import { crashRowsOf, crashRowsOfGame, factsOf, isAskedFor, playersOf } from './crash-rows.ts'
import type { CrashRow } from './crash-rows.ts'
import { gameOf, versionOf } from './named-rows.ts'
import { linkTicket } from './tickets.ts'

/**
 * Groups crash rows into issues, serves them, and changes their status and tickets. An issue is
 * not stored as such: issuesOf builds it from the rows that share one Crash object, so its counts
 * depend on the rows passed in, while status and ticket are read from the crash. The code relies
 * on rows being newest first, as crashRowsOf delivers them, and takes the first of a group as its
 * latest.
 */
const ofNamespace = '/crashreporter/namespaces/{namespace}'
const ofGame = `${ofNamespace}/games/{gameId}`
const one = `${ofGame}/issues/{issueId}`

type GameCall = Call<'namespace' | 'gameId'>
type IssueCall = Call<'namespace' | 'gameId' | 'issueId'>

const ResolutionsCodec = list(
  record({
    issue_id: text,
    is_resolved: boolean,
    is_snoozed: boolean,
    resolved_on_game_version_id: optional(text),
  }),
)

export const crashIssues = defineService('crash-issues', {
  [`GET ${ofNamespace}/issues`]: (call) => {
    const rows = crashRowsOf(call.world, call.path.namespace).filter((row) => isAskedFor(row, call.query))
    // An empty sortBy falls back to the latest first as well, which ?? would not do.
    return cutPage(call, sorted(issuesOf(rows), call.query['sortBy'] || 'last_appear_time:desc'))
  },
  [`GET ${ofGame}/issues`]: (call) => cutPage(call, gameIssues(call)),
  [`PATCH ${ofGame}/issues/status`]: onlyFor(contributors, (call) => {
    const changes = bodyOf(call, ResolutionsCodec)
    // Looks up each issue before the first change, so that a lookup that throws leaves all
    // statuses as they were.
    const crashes = changes.map(({ issue_id }) => crashOf(call, issue_id))
    // The default clears an earlier version: a change that reopens an issue without naming one
    // must not leave the old one behind. issue_id is taken out so that it does not end up in the
    // status.
    for (const [at, { issue_id: _, resolved_on_game_version_id = '', ...state }] of changes.entries()) {
      // map keeps the order, so the position in changes also fits crashes. The status object is
      // changed in place, which is how later lists see it.
      Object.assign(crashes[at]!.status, state, { resolved_on_game_version_id })
    }
  }),
  [`GET ${ofGame}/versions/{versionId}/summary`]: (call) => {
    const { id } = versionOf(call)
    // A row whose build or version was deleted has no version here and is not counted.
    const rows = crashRowsOfGame(call).filter(({ version }) => version?.id === id)
    const { id: game_id, name: game_name } = gameOf(call)
    return {
      game_id,
      game_name,
      crashes: rows.length,
      issues: new Set(rows.map(({ crash }) => crash)).size,
      users: playersOf(rows),
    }
  },

  [`GET ${one}`]: (call) => {
    const rows = rowsOfIssue(call)
    const [issue] = issuesOf(rows)
    // The last row is the earliest crash. There is at least one, because crashOf finds an issue
    // only through its rows.
    const first = rows.at(-1)!
    return {
      ...issue,
      first_appear_time: first.event.time,
      first_appear_version: factsOf(first).game_version_name,
      last_appear_version: issue!.game_version_name,
    }
  },
  [`PATCH ${one}`]: onlyFor(contributors, (call) =>
    linkTicket(call, crashOf(call, call.path.issueId).ticket),
  ),
  [`GET ${one}/offset`]: (call) => {
    // Zero-based, and counted in the list that the same query gives: the third issue has offset 2.
    // An issue that the filters hide is not found.
    const offset = gameIssues(call).findIndex(({ issue_id }) => issue_id === call.path.issueId)
    // existing has to see a missing value as undefined, since -1 would look like a real offset.
    return { offset: existing(offset === -1 ? undefined : offset, 'issue') }
  },
  [`GET ${one}/crash-histogram`]: (call) => {
    // The first ten characters of the time are its date. Days come out newest first, and a day
    // without crashes has no entry.
    const days = Map.groupBy(rowsOfIssue(call), ({ event }) => event.time.slice(0, 10))
    return {
      issue_id: call.path.issueId,
      crash_histogram: [...days].map(([day, rows]) => ({
        crash_count: rows.length,
        crash_period: `${day}T00:00:00Z`,
      })),
    }
  },
  [`GET ${one}/versions`]: (call) => {
    // The empty array drops rows without a version. The set keeps each version once, in the order
    // of its latest crash.
    const versions = new Set(rowsOfIssue(call).flatMap(({ version }) => version ?? []))
    const found = [...versions].filter((version) => contains(version.version_string, call.query['search']))
    return cutPage(call, found)
  },
  [`GET ${one}/users`]: (call) => {
    // Grouped by computer, not by member, so somebody who crashed on two machines appears twice,
    // each time with the latest crash there.
    const machines = Map.groupBy(rowsOfIssue(call), ({ event }) => event.computerName)
    return cutPage(
      call,
      [...machines.values()].map(([row]) => factsOf(row!)),
    )
  },
})

function rowsOfIssue(call: IssueCall): CrashRow[] {
  // Looked up first, so that an unknown issue goes through existing instead of giving an empty
  // list.
  const crash = crashOf(call, call.path.issueId)
  return crashRowsOfGame(call).filter((row) => row.crash === crash)
}

/**
 * Searches the rows of the game, so an issue of another game, or a crash without events, counts as
 * missing.
 */
const crashOf = (call: GameCall, issueId: string): Crash =>
  existing(crashRowsOfGame(call).find(({ crash }) => crash.issueId === issueId)?.crash, 'issue')

/** Counts only the given crashes, so that a list for one week has the numbers of that week. */
function issuesOf(rows: readonly CrashRow[]) {
  // The groups keep the order of the rows, so the issues start out sorted by their latest crash.
  const issues = Map.groupBy(rows, ({ crash }) => crash)
  return [...issues].map(([crash, ofIssue]) => {
    const newest = ofIssue[0]!
    // The latest crash speaks for the whole issue in fields such as build and version. The
    // platform is renamed because issues send it under a shorter name than events.
    const { platform_name: platform, ...facts } = factsOf(newest)
    return {
      ...facts,
      platform,
      issue_id: crash.issueId,
      game_id: newest.game.id,
      game_name: newest.game.name,
      crashes: ofIssue.length,
      users: playersOf(ofIssue),
      last_appear_time: newest.event.time,
      issue_created_at: crash.events.at(-1)!.time,
      callstack: crash.callstack[0],
      is_live: crash.isLive ?? false,
      status: crash.status,
      ...crash.ticket,
    }
  })
}

function gameIssues(call: GameCall) {
  const { query } = call
  // Row filters come before grouping, so that the counts cover just the crashes asked for. The
  // status belongs to the whole issue and is checked afterwards.
  const issues = issuesOf(crashRowsOfGame(call).filter((row) => isAskedFor(row, query)))
  // An issue can be resolved and snoozed at once. It is then listed under both of these, but not
  // under active.
  const isListed = ({ status: { is_resolved, is_snoozed } }: (typeof issues)[number]) => {
    switch (query['status']) {
      case 'active':
        return !is_resolved && !is_snoozed
      case 'resolved':
        return is_resolved
      case 'snoozed':
        return is_snoozed
      default:
        return true
    }
  }
  return sorted(issues.filter(isListed), query['sortBy'] || 'crashes:desc')
}
