/** Single crashes with their files, and the rules that group them into issues. */
import { CrashGroupingCodec } from '../../shared/api/crash-events/records.ts'
import type { CrashGrouping } from '../../shared/api/crash-events/records.ts'
import { boolean, list, number, optional, record, text } from '../../shared/core/codec.ts'
import { contains, isInTime } from '../http/filters.ts'
import { reply } from '../http/reply.ts'
import { bodyOf, existing, onlyFor, cutPage, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { contributors } from '../world/roles.ts'
import { perWorld } from '../world/world.ts'
import { hardwareReportOf, storeCrashFiles } from './crash-files.ts'
import { crashRowsOf, factsOf, isAskedFor, modulesOf, sessionOf } from './crash-rows.ts'
import type { CrashRow } from './crash-rows.ts'
import { buildOf, gameOf } from './named-rows.ts'

/**
 * Serves the routes for single crash events and keeps the grouping rules of each game. Handlers
 * take joined rows from crashRowsOf, which come newest first, narrow them by the query or the
 * path, and mostly send them through eventPage. Routes with a full event path find their row with
 * rowOf instead. A patched event is written straight into the world's own object, so later reads
 * through crashRowsOf see the change. The grouping rules are the one state this module holds
 * itself, per world.
 */
const ofNamespace = '/crashreporter/namespaces/{namespace}'
const ofGame = `${ofNamespace}/games/{gameId}`
const event = `${ofGame}/issues/{issueId}/events/{eventId}`
const eventOfVersion = `${ofGame}/versions/{versionId}/issues/{issueId}/events/{eventId}`

type EventCall = Call<'namespace' | 'gameId' | 'issueId' | 'eventId'>

/**
 * Keyed by game id. A game without an entry has had no rules posted; the GET route then answers
 * with a default and does not store it.
 */
const groupingsOf = perWorld(() => new Map<string, CrashGrouping>())

const texts = optional(list(text))
const SearchCodec = record({
  limit: optional(number),
  offset: optional(number),
  text: optional(text),
  date_start: optional(text),
  date_end: optional(text),
  platform: texts,
  game_id: texts,
  game_version_id: texts,
  user_ids: texts,
  computer_name: optional(text),
})

export const crashEvents = defineService('crash-events', {
  [`GET ${ofNamespace}/events`]: (call) =>
    eventPage(
      call,
      crashRowsOf(call.world, call.path.namespace).filter((row) => isAskedFor(row, call.query)),
    ),
  [`GET ${ofGame}/issues/{issueId}/events`]: (call) => {
    const rows = crashRowsOf(call.world, call.path.namespace).filter(
      (row) => row.crash.issueId === call.path.issueId && isAskedFor(row, call.query),
    )
    return eventPage(call, rows)
  },
  [`POST ${ofNamespace}/event/search`]: searchEvents,
  // Grouping comes before paging, so the totals of a machine also count crashes that a page of
  // single events would have cut off.
  [`GET ${ofNamespace}/events/users`]: (call) => cutPage(call, affectedUsers(call)),
  [`GET ${ofNamespace}/events/{guid}`]: (call) => {
    const rows = crashRowsOf(call.world, call.path.namespace)
    // The path must carry the id in the form of crash_guid, without hyphens and in upper case: an
    // event with the id 0a1b-2c3d is found as 0A1B2C3D.
    const row = existing(
      rows.find((other) => factsOf(other).crash_guid === call.path.guid),
      'crash',
    )
    // Takes id out of the spread, so that this reply has it as event_id alone, while the entries
    // of the lists keep it as id.
    const { id, issue_id, ...fields } = sentEvent(row)
    return { event_id: id, issue_id, ...fields }
  },
  [`POST ${ofNamespace}/events/sample`]: onlyFor(contributors, addSampleCrash),

  [`GET ${eventOfVersion}`]: eventInFull,
  [`PATCH ${eventOfVersion}`]: (call) => {
    const { seen, comment } = bodyOf(call, record({ seen: optional(boolean), comment: optional(text) }))
    // This is the object that the world holds, not a copy, so the assignments below are all it
    // takes to save the change.
    const row = rowOf(call).event
    // An omitted field keeps its value. Because of ??, false and an empty comment count as given,
    // so an event can be marked as unseen again and a comment can be cleared.
    row.seen = seen ?? row.seen
    row.comment = comment ?? row.comment
  },
  // Files that the crash does not have are missing keys, so Object.values lists just those that
  // exist. With hasFiles set to false, the list is empty.
  [`GET ${event}/files`]: (call) => ({
    files: Object.values(storeCrashFiles(call, rowOf(call))),
  }),
  [`GET ${event}/dxdiagdump`]: (call) => hardwareReportOf(call.world, rowOf(call)),

  [`GET ${ofGame}/crashgrouping`]: (call) =>
    groupingsOf(call.world).get(gameOf(call).id) ?? { line_num: 1, rules: [] },
  [`POST ${ofGame}/crashgrouping`]: onlyFor(contributors, (call) => {
    // Replaces the game's whole entry and merges nothing, so a client has to send the rules it
    // wants to keep as well.
    groupingsOf(call.world).set(gameOf(call).id, bodyOf(call, CrashGroupingCodec))
  }),
})

/**
 * Here callstack is only the first frame, or undefined for an empty stack; eventInFull sends all
 * frames as callstacks.
 */
const sentEvent = (row: CrashRow) => ({
  ...factsOf(row),
  id: row.event.id,
  issue_id: row.crash.issueId,
  game_id: row.game.id,
  game_name: row.game.name,
  callstack: row.crash.callstack[0],
})

function eventPage(call: Call, rows: readonly CrashRow[]) {
  // Cutting first means that only the rows of this page are turned into replies. The other fields
  // from cutPage are passed on unchanged.
  const { data, ...rest } = cutPage(call, rows)
  return { data: data.map(sentEvent), ...rest }
}

function rowOf({ world, path }: EventCall): CrashRow {
  // The event, issue and game ids must all match, so an event asked for under another issue counts
  // as not found.
  const row = crashRowsOf(world, path.namespace).find(
    ({ crash, event: { id } }) =>
      id === path.eventId && crash.issueId === path.issueId && crash.gameId === path.gameId,
  )
  return existing(row, 'crash')
}

function searchEvents(call: Call<'namespace'>) {
  const { limit = 20, offset = 0, ...search } = bodyOf(call, SearchCodec)
  const time = { startTime: search.date_start, endTime: search.date_end }
  // An absent or empty list lets each row through. A missing value is compared as an empty string,
  // so a crash whose build was deleted fails the platform filter ['ps5'] but passes when no
  // platform is given.
  const isIn = (wanted: string[] | undefined, value = '') => !wanted?.length || wanted.includes(value)
  const rows = crashRowsOf(call.world, call.path.namespace).filter(
    ({ crash, event: { userId, computerName, time: at }, build }) =>
      contains(crash.message, search.text) &&
      contains(computerName, search.computer_name) &&
      isInTime(at, time) &&
      isIn(search.platform, build?.platform_name) &&
      isIn(search.game_id, crash.gameId) &&
      isIn(search.game_version_id, build?.game_version_id) &&
      isIn(search.user_ids, userId),
  )
  // The page is passed on in the query as text, so the numbers of the body are moved there: limit
  // 50 and offset 100 become '50' and '100'. The spread leaves the original call as it was.
  return eventPage({ ...call, query: { limit: String(limit), offset: String(offset) } }, rows)
}

/** One entry for each machine, the latest crash first. */
function affectedUsers({ world, path, query }: Call<'namespace'>) {
  const rows = crashRowsOf(world, path.namespace).filter((row) => isAskedFor(row, query))
  // Map.groupBy keeps the order of first appearance. As the rows are newest first, the machines
  // and the crashes within each are too.
  const machines = Map.groupBy(rows, ({ event: { computerName } }) => computerName)
  return [...machines.values()].map((ofMachine) => {
    // A group has at least one row, and the first is the latest. If two members crashed on one
    // machine, three times in all, the entry has total_crash 3 and the name of the member who
    // crashed last.
    const { time_occurrence, computer_name, user_name } = factsOf(ofMachine[0]!)
    const total = ofMachine.length
    return {
      total_crash: total,
      total_session: total,
      last_occurrence: time_occurrence,
      computer_name,
      user_name,
    }
  })
}

function eventInFull(call: EventCall) {
  const row = rowOf(call)
  // Must run before the reply is built, because the addresses in it come from this result. A file
  // that is missing, such as the video, gives an empty string.
  const files = storeCrashFiles(call, row)
  // Spreading an undefined unity adds nothing, so the reply for such a crash lacks the two unity
  // fields instead of having them empty.
  const { callstack, facts, isLive = false, unity } = row.crash
  return {
    ...factsOf(row),
    event_id: row.event.id,
    session_id: sessionOf(call.world, row),
    callstacks: callstack,
    ...(unity && { unity_csharp_callstacks: unity.csharp, unity_java_callstacks: unity.java }),
    modules: modulesOf(row),
    game_version: row.version?.version_string ?? '',
    source_context: '',
    additional_info: facts ?? { level: 'Harbor', 'frame time': '16 ms' },
    is_live: isLive,
    log_file_url: files.log?.download_url ?? '',
    crash_xml_url: files.context?.download_url ?? '',
    dmp_file_url: files.dump?.download_url ?? '',
    keystroke_url: files.keystrokes?.download_url ?? '',
    video_url: files.video?.download_url ?? '',
  }
}

/** Adds a made-up crash, so that members can see what the reports look like. */
function addSampleCrash(call: Call<'namespace'>) {
  const { world, path } = call
  const body = bodyOf(call, record({ build_id: text, game_id: text, game_version_id: text }))
  // The lookups read ids from a path, so those from the body are laid over it under the names used
  // there. The namespace still comes from the request.
  const names = { ...path, gameId: body.game_id, versionId: body.game_version_id, buildId: body.build_id }
  const build = buildOf({ world, path: names })
  const { name, organization } = gameOf({ world, path: names })
  const crash = world.game(name, { organization }).crash('Sample crash', { build })
  // Makes the caller the one who crashed, so the sample shows up under their own user id in lists
  // and user counts.
  crash.events[0]!.userId = call.member.userId
  return reply(202)
}
