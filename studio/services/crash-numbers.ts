/** Searches over all crashes, their totals, and graphs over time. */
import { contains, isInTime } from '../http/filters.ts'
import { existing, cutPage, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { machine, playSessionsOf } from '../world/play-sessions.ts'
import {
  crashRowsOf,
  crashRowsOfGame,
  factsOf,
  isAskedFor,
  modulesOf,
  playersOf,
  sessionOf,
} from './crash-rows.ts'
import type { CrashRow } from './crash-rows.ts'
import { gameOf } from './named-rows.ts'

/**
 * Counts and searches crash rows, for a whole namespace or for one game. Handlers choose the rows,
 * and search, gameSummary and platformSummary work on whatever they are given, so both scopes
 * share the same code. The summaries of games and platforms take their totals from countsOf, while
 * graph groups rows by the start of their interval. Nothing here changes the world or keeps state.
 */
const ofNamespace = '/crashreporter/namespaces/{namespace}'
const ofGame = `${ofNamespace}/games/{gameId}`

type GameCall = Call<'namespace' | 'gameId'>

export const crashNumbers = defineService('crash-numbers', {
  [`GET ${ofNamespace}/search`]: (call) => search(call, crashRowsOf(call.world, call.path.namespace)),
  [`GET ${ofGame}/search`]: (call) => search(call, crashRowsOfGame(call)),

  [`GET ${ofNamespace}/summary`]: ({ world, path }) => {
    const rows = crashRowsOf(world, path.namespace)
    const { issues, crash } = countsOf(rows)
    // Games are found through their crashes, so one that has none does not occur in the summary.
    const games = Map.groupBy(rows, ({ game }) => game)
    return {
      total_issue: issues,
      total_crash: crash,
      game_summary: [...games].map(([game, ofOne]) => gameSummary(game, ofOne)),
      platform_summary: platformSummary(rows),
    }
  },
  [`GET ${ofGame}/summary`]: (call) => gameSummary(gameOf(call), crashRowsOfGame(call)),
  [`GET ${ofGame}/users/{userId}/summary`]: (call) => {
    const { userId } = call.path
    const rows = crashRowsOfGame(call).filter(({ event }) => event.userId === userId)
    const sessions = playSessionsOf(call.world).filter(({ user_id }) => user_id === userId)
    // The first row is the user's latest crash in this game. A user without one counts as missing,
    // even with play sessions.
    const { event } = existing(rows[0], 'user')
    return {
      users: rows.map(factsOf),
      total_crash: rows.length,
      total_session: sessions.length,
      last_occurrence: event.time,
      game_name: gameOf(call).name,
    }
  },

  'GET /graph/namespaces/{namespace}/games/{gameId}/events/graph': graph,
})

/**
 * Five events of two crashes, all from one member, give issues 2, crash 5 and users 1.
 */
const countsOf = (rows: readonly CrashRow[]) => ({
  issues: new Set(rows.map(({ crash }) => crash)).size,
  crash: rows.length,
  users: playersOf(rows),
})

/**
 * A game without crashes still gets a summary, with zero counts and null in place of an empty
 * platform list.
 */
const gameSummary = ({ id, name }: { id: string; name: string }, rows: readonly CrashRow[]) => ({
  game_id: id,
  game_name: name,
  ...countsOf(rows),
  platform_summary: rows.length > 0 ? platformSummary(rows) : null,
})

/**
 * Rows whose build was deleted share the key undefined and are sent as id 0 with an empty name. A
 * member who crashed on two platforms counts once in each, so the users here can add up to more
 * than the total.
 */
const platformSummary = (rows: readonly CrashRow[]) =>
  [...Map.groupBy(rows, ({ build }) => build?.platform_id)].map(([id, ofOne]) => ({
    platform_id: id ?? 0,
    platform_name: ofOne[0]!.build?.platform_name ?? '',
    ...countsOf(ofOne),
  }))

function search(call: Call, rows: readonly CrashRow[]) {
  // The search parameter is used only when query is absent. An empty query does not fall back,
  // because a default replaces undefined alone.
  const { query = call.query['search'] } = call.query
  // Both fields are joined into one text, so a match in either the message or the type is enough.
  const found = rows.filter(({ crash }) => contains(`${crash.message} ${crash.type}`, query))
  const { data, ...rest } = cutPage(call, found)
  // Works on the page alone, so sessions and modules are not looked up for the other hits. machine
  // is spread first so that the facts of the crash win where names coincide.
  const hits = data.map((row) => ({
    type: 'crash',
    score: 1,
    data: {
      ...machine,
      ...factsOf(row),
      type: 'crash',
      event_id: row.event.id,
      issue_id: row.crash.issueId,
      game_id: row.game.id,
      game_name: row.game.name,
      game_version: row.version?.version_string ?? '',
      version_id: row.version?.id ?? '',
      version_string: row.version?.version_string ?? '',
      time: row.event.time,
      session_id: sessionOf(call.world, row),
      callstacks: row.crash.callstack,
      modules: modulesOf(row),
      source_context: '',
      additional_info: null,
    },
  }))
  return { data: hits, ...rest }
}

/** How many characters of an ISO time identify its minute, hour, and so on. */
const stepLengths: Record<string, number> = { minute: 16, hour: 13, day: 10, month: 7, year: 4 }

/**
 * Gives the start of the interval that holds the time, so that all times within it share one key.
 * Names outside the table, apart from week, are treated as a quarter.
 */
function stepOf(time: string, interval = 'day'): string {
  const length = stepLengths[interval]
  // Keeps the start of the time and fills the rest from a template with the same layout. For an
  // hour, 10:45:12 keeps "T10" and gets ":00:00Z"; for a month, the rest begins with the first
  // day.
  if (length !== undefined) return `${time.slice(0, length)}${'0000-01-01T00:00:00Z'.slice(length)}`
  const start = new Date(time)
  start.setUTCHours(0, 0, 0, 0)
  // getUTCDay starts at 0 for Sunday, so this counts the days since Monday: Wednesday gives 2 and
  // Sunday 6. A result below 1 moves into the month before. For a quarter, August has index 7, and
  // 7 % 3 = 1 goes back one month to July.
  if (interval === 'week') start.setUTCDate(start.getUTCDate() - ((start.getUTCDay() + 6) % 7))
  else start.setUTCMonth(start.getUTCMonth() - (start.getUTCMonth() % 3), 1)
  return start.toISOString()
}

function graph(call: GameCall) {
  // The range is taken out under its own names and handed to isInTime as startTime and endTime;
  // the rest goes to the shared filters.
  const { from, to, interval, ...filter } = call.query
  const rows = crashRowsOfGame(call).filter(
    (row) => isAskedFor(row, filter) && isInTime(row.event.time, { startTime: from, endTime: to }),
  )
  const steps = Map.groupBy(rows, ({ event }) => stepOf(event.time, interval))
  // The steps follow the rows, newest first, so they are reversed to run forward in time. A step
  // without crashes is left out, not sent as 0.
  const values = [...steps].map(([time, ofStep]) => [time, ofStep.length]).toReversed()
  return {
    meta: { rowsCount: values.length, sql: '', execution_time: '1ms' },
    result: { columns: ['time', 'count'], values: values.length > 0 ? values : null },
  }
}
