import {
  createPlaytestChannel,
  createScheduledPlaytest,
  deleteScheduledPlaytest,
  fetchChannelParticipantList,
  fetchPlaytestReportByTrack,
  fetchScheduledPlaytestDetail,
  startPlaytest,
  stopPlaytest,
} from '../../../shared/api/channel-playtests/operations.ts'
import { fetchChannelById } from '../../../shared/api/channels/operations.ts'
import type { ChannelDetail, ChannelPlaytestState } from '../../../shared/api/channels/records.ts'
import { isLeft, mapRight, right } from '../../../shared/core/result.ts'
import {
  actIfStill,
  allPages,
  fetchState,
  makeNamed,
  mutation,
  once,
  orGone,
  retried,
} from '../../foundation/backend/backend.ts'
import type { BackendCall, Caller, OfGame, OfNamespace } from '../../foundation/backend/backend.ts'
import { findMadeChannel } from './calls/channels.ts'

interface FromChannel<Body> extends OfNamespace {
  /** The channel as the form has shown it. */
  channel: ChannelDetail
  bodyParams: Body
}

interface InChannel<Body> extends OfGame {
  channelId: string
  bodyParams: Body
}

/**
 * Playtests are visible to those who can see their channel. If the channel has become private in the meantime, nothing
 * is created, because the playtest would open its builds to everybody.
 */
const asSeen =
  <Body, T>(create: BackendCall<InChannel<Body>, T>) =>
  ({ channel, bodyParams, ...caller }: FromChannel<Body>) => {
    const place = { ...caller, gameId: channel.game_id, channelId: channel.id }
    return actIfStill({
      read: () => once(fetchChannelById)(place),
      isStill: (now) => now.public === channel.public && !now.archived,
      act: () => create({ ...place, bodyParams }),
    })
  }

const createSchedule = once(createScheduledPlaytest)

/**
 * Finds the schedule that a request has created although its reply was lost. The channel of its playtests contains the
 * schedule's id.
 */
async function findMadeSchedule({ bodyParams, ...game }: Parameters<typeof createSchedule>[0]) {
  const playtest = await findMadeChannel('playtest', { ...game, bodyParams })
  if (isLeft(playtest)) return playtest
  const scheduleId = playtest.right?.schedule_id
  if (!scheduleId) return right(undefined)
  const found = await once(fetchScheduledPlaytestDetail)({ ...game, scheduleId })
  const { dtstart, rrule, channel_id } = bodyParams
  return mapRight(found, (schedule) => {
    const isAlike =
      schedule.dtstart === dtstart && schedule.rrule === rrule && schedule.channel_id === channel_id
    return isAlike ? schedule : undefined
  })
}

export const useCreatePlaytest = mutation(
  asSeen(makeNamed(once(createPlaytestChannel), (playtest) => findMadeChannel('playtest', playtest))),
  { gives: 'reply' },
)
export const useCreateScheduledPlaytest = mutation(
  asSeen(makeNamed(createSchedule, (schedule) => findMadeSchedule(schedule))),
  { gives: 'reply' },
)

interface OnePlaytest extends Caller {
  namespace: string | number
  gameId: string | number
  channelId: string | number
}

interface Step {
  from: ChannelPlaytestState
  to: ChannelPlaytestState
}

/**
 * Starts or stops a playtest. If a colleague or the schedule has already done that, nothing is sent, because another
 * request would change the recorded times.
 */
const moveOn =
  <Playtest extends OnePlaytest>(
    { from, to }: Step,
    send: BackendCall<Playtest, unknown>,
  ): BackendCall<Playtest, unknown> =>
  (playtest) => {
    const { apiAsyncParam, namespace, gameId, channelId } = playtest
    const read = () => once(fetchChannelById)({ apiAsyncParam, namespace, gameId, channelId })
    return actIfStill({
      read,
      isStill: ({ playtest: now }) => now?.state === from || now?.state === to,
      async act({ playtest: before }) {
        if (before?.state === to) return right(null)
        const moved = await send(playtest)
        if (!isLeft(moved)) return moved
        const now = await read()
        return !isLeft(now) && now.right.playtest?.state === to ? right(null) : moved
      },
    })
  }

export const useStartPlaytest = mutation(
  moveOn({ from: 'upcoming', to: 'in_progress' }, once(startPlaytest)),
  { start: false },
)
export const useStopPlaytest = mutation(
  moveOn({ from: 'in_progress', to: 'completed' }, once(stopPlaytest)),
  { start: false },
)

export const usePlaytestParticipantList = fetchState(retried(fetchChannelParticipantList))
export const useAllPlaytestParticipantList = allPages(retried(fetchChannelParticipantList))

export const useDeleteScheduledPlaytest = mutation(orGone(once(deleteScheduledPlaytest)), { start: false })
export const useGetScheduledPlaytestDetail = fetchState(retried(fetchScheduledPlaytestDetail))

export const useGetPlaytestReport = fetchState(retried(fetchPlaytestReportByTrack))
