/** Drops of the frame rate: single ones, by level, and by play session. */
import { HitchListItemCodec } from '../../shared/api/hitches/records.ts'
import type { Hitch } from '../../shared/api/hitches/records.ts'
import { optional, record, text } from '../../shared/core/codec.ts'
import { contains, isInTime, sorted } from '../http/filters.ts'
import { bodyOf, existing, onlyFor, cutPage, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { hitchesOf } from '../world/hitches.ts'
import { playSessionsOf } from '../world/play-sessions.ts'
import { contributors } from '../world/roles.ts'
import { addIssue } from '../world/tracker.ts'
import { crashRowsOfGame, sessionOf } from './crash-rows.ts'
import { buildsOfGame, gameOf } from './named-rows.ts'

/**
 * Reports drops of the frame rate for one game in three views: single drops, averages by level,
 * and play sessions with their counts of drops and crashes. The first two views share one search
 * that applies the query's filters. The session view runs the same search without filters and
 * applies its own to the finished rows. Clips get an address when a drop is sent, and the stored
 * rows are not changed.
 */
const game = '/profiling/namespaces/{namespace}/games/{gameId}'

type GameCall = Call<'namespace' | 'gameId'>

export const hitches = defineService('hitches', {
  [`GET ${game}/hitches`]: (call) => {
    // An empty sortBy also falls back to the newest first, which is why this uses || and not ??.
    const { data, ...rest } = cutPage(call, sorted(found(call), call.query['sortBy'] || 'occurred_at:desc'))
    // The address is added first and the fields are picked afterwards, so a list item contains
    // what HitchListItemCodec names and nothing else.
    return { data: data.map((hitch) => inList(withClip(call, hitch))), ...rest }
  },
  [`GET ${game}/hitches/{hitchId}`]: (call) => withClip(call, hitchOf(call)),
  [`GET ${game}/hitches-aggregate`]: (call) => {
    // Grouping works on the filtered drops, so a query for one build gives averages for that
    // build. A level without matching drops does not appear.
    const levels = Map.groupBy(found(call), ({ level_name }) => level_name)
    return { data: [...levels].map(([level, rows]) => aggregate(level, rows)) }
  },
  [`GET ${game}/sessions/hitches`]: listSessions,
  [`POST ${game}/hitches/{hitchId}/thirdpartyplatforms/{platformId}`]: onlyFor(contributors, (call) => {
    const body = bodyOf(call, record({ issue_summary: text, project_id: optional(text) }))
    // The result is not needed. The call makes sure that the drop exists in this game before an
    // issue is added for it.
    hitchOf(call)
    return addIssue(call.world, body.issue_summary, body.project_id)
  }),
})

function hitchOf(call: Call<'namespace' | 'gameId' | 'hitchId'>): Hitch {
  // Both the id and the game must match, so a drop cannot be read through the address of another
  // game.
  const { id: gameId } = gameOf(call)
  const hitch = hitchesOf(call.world).find(
    ({ id, game_id }) => id === call.path.hitchId && game_id === gameId,
  )
  return existing(hitch, 'hitch')
}

function found(call: GameCall): Hitch[] {
  const { query, world } = call
  const { id } = gameOf(call)
  // An empty or missing parameter does not filter. A row whose value is null is left out as soon
  // as that parameter is set.
  const isAsked = (value: string | null | undefined, asked: string | undefined) => !asked || value === asked
  return hitchesOf(world).filter(
    (hitch) =>
      hitch.game_id === id &&
      isAsked(hitch.version_id, query['versionId']) &&
      isAsked(hitch.build_id, query['buildId']) &&
      isAsked(hitch.level_name, query['level']) &&
      isAsked(hitch.bottleneck, query['bottleneck']) &&
      isAsked(hitch.session_id, query['sessionId']) &&
      isInTime(hitch.occurred_at, query) &&
      contains(`${hitch.id} ${hitch.level_name}`, query['search']),
  )
}

/** Adds a signed URL if the clip is stored. */
function withClip({ studio: { storage } }: GameCall, hitch: Hitch): Hitch {
  const { video_key: key } = hitch
  // Returns a copy with the address, so that it does not end up in the stored drop.
  return storage.get(key) ? { ...hitch, video_download_url: storage.readAddress(key) } : hitch
}

/** Coordinates and thread times are sent only for a single drop, not in lists. */
const inList = (hitch: Hitch) =>
  Object.fromEntries(Object.keys(HitchListItemCodec.fields).map((name) => [name, hitch[name as keyof Hitch]]))

/**
 * Needs at least one row, because an empty list would give 0 / 0, which is NaN. The groups made by
 * level have one or more.
 */
const mean = (rows: readonly Hitch[], valueOf: (hitch: Hitch) => number) =>
  rows.reduce((sum, hitch) => sum + valueOf(hitch), 0) / rows.length

/**
 * Each drop has the same weight, however long it lasted: two drops with avg_fps 30 and 50 give 40.
 */
const aggregate = (level: string, rows: readonly Hitch[]) => ({
  level_name: level,
  avg_min_fps: mean(rows, ({ min_fps }) => min_fps),
  avg_avg_fps: mean(rows, ({ avg_fps }) => avg_fps),
  avg_game_thread_ms: mean(rows, ({ game_thread_ms }) => game_thread_ms),
  avg_render_thread_ms: mean(rows, ({ render_thread_ms }) => render_thread_ms),
  avg_gpu_ms: mean(rows, ({ gpu_ms }) => gpu_ms),
  count: rows.length,
  affected_user_count: new Set(rows.map(({ session_id }) => session_id)).size,
})

/** Lists all play sessions of the game, also those without problems. */
function listSessions(call: GameCall) {
  const { query, world } = call
  // Collects the sessions of the game's crashes in a set, so that the check for each row below is
  // a quick lookup.
  const crashed = new Set(crashRowsOfGame(call).map((row) => sessionOf(world, row)))
  // The query is cleared because its parameters are meant for sessions. Otherwise a search for a
  // member's name would be matched against drops and lower the counts.
  const hitchCounts = countsBy(found({ ...call, query: {} }), ({ session_id }) => session_id)
  const members = new Map(world.members.map((member) => [member.userId, member.displayName]))
  const builds = new Map(buildsOfGame(call).map((build) => [build.id, build]))
  // Play sessions are stored for the whole world. Returning an empty array drops a session whose
  // build does not belong to this game.
  const rows = playSessionsOf(world).flatMap((session) => {
    const build = builds.get(session.build_id)
    if (!build) return []
    return {
      id: session.id,
      user_name: members.get(session.user_id) ?? session.user_name,
      gpu_name: session.gpu,
      duration_seconds: session.configurations?.total_seconds ?? 0,
      hitch_count: hitchCounts.get(session.id) ?? 0,
      has_crash: crashed.has(session.id),
      build_id: build.id,
      version: build.game_version_name,
      build_name: build.build_name,
      started_at: session.session_started_at,
    }
  })
  // The flags are compared as text: a session with 0 drops matches has_hitch=false, and one with 3
  // matches has_hitch=true. If a flag is missing, both kinds stay.
  const asked = rows.filter(
    ({ id, user_name, build_id, version, hitch_count, has_crash }) =>
      (!query['build'] || build_id === query['build']) &&
      (!query['version'] || version === query['version']) &&
      (query['has_hitch'] === undefined || String(hitch_count > 0) === query['has_hitch']) &&
      (query['has_crash'] === undefined || String(has_crash) === query['has_crash']) &&
      contains(`${id} ${user_name}`, query['search']),
  )
  // Filtering and sorting use the finished rows, so the computed counts and names can take part in
  // both.
  return cutPage(call, sorted(asked, query['sortBy'] || 'started_at:desc'))
}

/**
 * Keys that do not occur are absent from the result, so the caller supplies the 0. The keys a, b,
 * a give a 2 and b 1.
 */
function countsBy<T>(rows: readonly T[], keyOf: (row: T) => string): Map<string, number> {
  const counts = new Map<string, number>()
  for (const row of rows) counts.set(keyOf(row), (counts.get(keyOf(row)) ?? 0) + 1)
  return counts
}
