/** Playtests that run in their own channel: starting and stopping them, their schedules and their reports. */
import type { ScheduledPlaytest } from '../../shared/api/channels/records.ts'
import { SCHEDULE_EXISTS } from '../../shared/api/channel-playtests/records.ts'
import { boolean, literal, number, optional, record, text } from '../../shared/core/codec.ts'
import { bodyOf, errorCodes, existing, onlyFor, cutPage, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { feedbackOf } from '../world/feedback.ts'
import { playSessionsOf } from '../world/play-sessions.ts'
import { captureTracks, enterState, schedulesOf } from '../world/playtest-course.ts'
import { contributors } from '../world/roles.ts'
import type { ChannelRow, PlaytestRow } from '../world/rows.ts'
import { findNextTime } from '../world/schedule-times.ts'
import { channelOf, gameOf, trackOf } from './named-rows.ts'

const ofGame = '/channel/namespaces/{namespace}/games/{gameId}'
const channel = `${ofGame}/channels/{channelId}`
const schedules = `${ofGame}/playtest-schedules`

/**
 * The playtest of a channel has no separate path parameter: the channel id in the path also
 * identifies the playtest.
 */
type ChannelCall = Call<'namespace' | 'gameId' | 'channelId'>

/**
 * The whole body must fit this shape, but the route takes just the name, description and
 * visibility from it. The game and the source channel come from the path.
 */
const NewChannelCodec = record({
  name: text,
  description: text,
  game_id: text,
  public: boolean,
  playtest: record({ state: literal('upcoming') }),
})

/**
 * The decoded body is spread into the stored schedule and also handed to `findNextTime`, so a
 * field added here ends up in the schedule record as well.
 */
const NewScheduleCodec = record({
  name: text,
  description: optional(text),
  public: boolean,
  dtstart: text,
  rrule: text,
  build_snapshot_delta_seconds: number,
  playtest_duration_seconds: number,
  channel_id: text,
})

/**
 * A one-off playtest is created as upcoming, then started, then stopped. Start accepts just an
 * upcoming playtest and stop just one in progress; any other state is refused with 409. A schedule
 * takes a shorter way: creating it also creates the channel of its next playtest, already open and
 * with its times set.
 */
export const channelPlaytests = defineService('channel-playtests', {
  [`POST ${channel}/playtests`]: onlyFor(contributors, (call) => {
    const { name, description, public: isPublic } = bodyOf(call, NewChannelCodec)
    const source = channelOf(call)
    const made = addPlaytestChannel(call, source, { name, description, public: isPublic })
    // Runs after the channel is made because it needs both rows. A refused name ends the request
    // before this point.
    captureTracks(call.world, source, made)
    return made
  }),
  [`POST ${channel}/playtests/start`]: onlyFor(contributors, (call) => {
    const { start_time } = bodyOf(call, record({ start_time: text }))
    enterState(call.world, channelWithPlaytest(call, 'upcoming'), { state: 'in_progress', start_time })
  }),
  [`POST ${channel}/playtests/stop`]: onlyFor(contributors, (call) => {
    const { end_time } = bodyOf(call, record({ end_time: text }))
    enterState(call.world, channelWithPlaytest(call, 'in_progress'), { state: 'completed', end_time })
  }),
  [`GET ${channel}/participants`]: (call) => {
    const { id } = channelOf(call)
    // Sessions carry the id of the playtest's channel as their `playtest_id`, so the channel id is
    // the right thing to compare with.
    const sessions = playSessionsOf(call.world).filter(({ playtest_id }) => playtest_id === id)
    // One entry per player, in the order of their first session, since `Map.groupBy` keeps
    // insertion order. Three sessions of one player become one row with three session ids, and the
    // page below therefore counts players, not sessions.
    const players = [...Map.groupBy(sessions, ({ user_id }) => user_id)]
    return cutPage(
      call,
      players.map(([user_id, own]) => ({
        channel_id: id,
        user_id,
        sessions: own.map((session) => session.id),
      })),
    )
  },

  [`POST ${schedules}`]: onlyFor(contributors, (call) => {
    const { world, path, member } = call
    const body = bodyOf(call, NewScheduleCodec)
    // The source channel is named in the body and not in the path, so the lookup gets a copy of
    // the call with that id put into its path.
    const source = channelOf({ ...call, path: { ...path, channelId: body.channel_id } })
    const { name, description = '' } = body
    // Computed before anything is stored, so a schedule whose times have all passed is refused and
    // leaves no trace.
    const begins = findNextTime(body, world.clock.now())
    if (!begins) return refuse(400, errorCodes.validation, 'the schedule has no time left')
    if (schedulesOf(world).some((other) => other.game_id === source.game_id && other.name === name)) {
      return refuse(409, SCHEDULE_EXISTS, 'the playtest schedule already exists')
    }
    // `description` must follow the spread: it replaces an omitted description with an empty
    // string.
    const schedule: ScheduledPlaytest = {
      ...body,
      description,
      id: world.newId('playtest schedule'),
      game_id: source.game_id,
      created_by: member.userId,
    }
    schedulesOf(world).push(schedule)
    const made = addPlaytestChannel(call, source, {
      name,
      description,
      public: body.public,
      schedule_id: schedule.id,
    })
    // Offsets count from the next start. With a start at 12:00, a delta of 600 and a duration of
    // 3600, the playtest is upcoming from 11:50, starts at 12:00 and ends at 13:00.
    const inSeconds = (seconds: number) => new Date(begins.getTime() + 1000 * seconds).toISOString()
    // Replaces the upcoming state and the empty times that `addPlaytestChannel` leaves behind.
    Object.assign(made.playtest!, {
      state: 'open',
      upcoming_time: inSeconds(-body.build_snapshot_delta_seconds),
      start_time: inSeconds(0),
      end_time: inSeconds(body.playtest_duration_seconds),
    })
    // Completes the link in both directions: the channel already holds `schedule_id`, and the
    // schedule now holds the channel's id.
    schedule.playtest_id = made.id
    world.subscriptions.push({ channel_id: made.id, user_id: member.userId })
    return schedule
  }),
  [`GET ${schedules}/{scheduleId}`]: scheduleOf,
  [`DELETE ${schedules}/{scheduleId}`]: onlyFor(contributors, (call) => {
    const schedule = scheduleOf(call)
    // `scheduleOf` returns the stored object itself, which is why `indexOf` finds it. The playtest
    // channel made from the schedule stays.
    schedulesOf(call.world).splice(schedulesOf(call.world).indexOf(schedule), 1)
  }),

  [`GET ${ofGame}/playtest-reports/{trackId}`]: report,
})

function addPlaytestChannel(
  call: Call<'namespace' | 'gameId'>,
  source: ChannelRow,
  options: Partial<ChannelRow> & { name: string },
): ChannelRow {
  const { world, member } = call
  const { name, organization } = gameOf(call)
  // Names are unique among all channels of the game, not just among its playtests.
  if (world.channels.some((other) => other.game_id === source.game_id && other.name === options.name)) {
    return refuse(409, errorCodes.conflict, 'the channel name already exists')
  }
  const times = { created_at: world.time(), updated_at: world.time() }
  // A deep copy, so that later changes to the playtest's viewers or groups don't reach the source
  // channel.
  const { platforms, viewers, groups } = structuredClone(source)
  const details = { ...options, ...times, created_by: member.userId, platforms, viewers, groups }
  const { row } = world.game(name, { organization }).playtest(options.name, 'upcoming', details)
  // Its times are not known yet.
  Object.assign(row.playtest!, { upcoming_time: null, start_time: null, end_time: null })
  return row
}

/**
 * A channel without a playtest is refused too, because its state is undefined. The message turns
 * `in_progress` into "in progress".
 */
function channelWithPlaytest(call: ChannelCall, state: PlaytestRow['state']): ChannelRow {
  const channel = channelOf(call)
  return channel.playtest?.state === state
    ? channel
    : refuse(409, errorCodes.conflict, `the playtest is not ${state.replace('_', ' ')}`)
}

/**
 * Matches the game as well as the id, so a schedule can't be reached through the path of another
 * game.
 */
function scheduleOf(call: Call<'namespace' | 'gameId' | 'scheduleId'>): ScheduledPlaytest {
  const game = gameOf(call)
  return existing(
    schedulesOf(call.world).find(({ id, game_id }) => id === call.path.scheduleId && game_id === game.id),
    'playtest schedule',
  )
}

/**
 * Counts the crashes, feedback and sessions of a track's builds. In a playtest channel, only those of the playtest
 * count.
 */
function report(call: Call<'namespace' | 'gameId' | 'trackId'>) {
  const { world } = call
  const track = trackOf(call)
  const isPlaytest = world.channels.find(({ id }) => id === track.channel_id)?.type === 'playtest'
  // The build must belong to the track. In a playtest channel the row must also carry that
  // channel's id as its playtest; elsewhere the playtest is ignored.
  const counts = (buildId: string, playtestId: string | undefined) =>
    track.builds.some(({ build_id }) => build_id === buildId) &&
    (!isPlaytest || playtestId === track.channel_id)
  const crashes = world.crashes
    .map(({ issueId, events }) => ({
      issueId,
      events: events.filter(({ buildId, playtestId }) => counts(buildId, playtestId)),
    }))
    .filter(({ events }) => events.length > 0)
  // Undefined when no crash counts; the issue fields then become null, 0 and 0. With equal event
  // counts the earlier issue wins, as the sort is stable.
  const top = crashes.toSorted((a, b) => b.events.length - a.events.length)[0]
  // Adds up events, not issues: two issues with 3 and 2 events give 5.
  const crashCount = crashes.reduce((sum, { events }) => sum + events.length, 0)
  const sessions = playSessionsOf(world).filter((row) => counts(row.build_id, row.playtest_id)).length
  // Two crashes in 8 sessions give a stability of 75. More crashes than sessions would give a
  // negative rate, so it stops at 0, and without sessions it is 100 whatever the crash count.
  return {
    id: `report of ${track.id}`,
    track_id: track.id,
    crash_count: crashCount,
    feedback_count: feedbackOf(world).filter((row) => counts(row.build_id, row.playtest_id)).length,
    session_count: sessions,
    stability_rate: sessions === 0 ? 100 : Math.max(0, Math.round(100 * (1 - crashCount / sessions))),
    top_issue_id: top?.issueId ?? null,
    top_issue_crash_count: top?.events.length ?? 0,
    top_issue_user_affected_count: new Set(top?.events.map(({ userId }) => userId)).size,
  }
}
