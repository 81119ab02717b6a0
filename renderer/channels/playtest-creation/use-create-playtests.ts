/*
 * Creates a single playtest or a schedule from a source channel, provided the channel is still as
 * the form showed it. `asSeen` wraps both creations with that check and fills in the game and
 * channel ids. Inside it, `makeNamed` pairs each creation with a lookup that finds what the member
 * has already made under that name.
 */
import {
  createPlaytestChannel,
  createScheduledPlaytest,
  fetchScheduledPlaytestDetail,
} from '../../../shared/api/channel-playtests/operations.ts'
import { fetchChannelById } from '../../../shared/api/channels/operations.ts'
import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { isLeft, mapRight, right } from '../../../shared/core/result.ts'
import { actIfStill, makeNamed, mutation, once } from '../../foundation/backend/backend.ts'
import type { BackendCall, OfGame, OfNamespace } from '../../foundation/backend/backend.ts'
import { findMadeChannel } from '../../page-shell/data/calls/channels.ts'

/**
 * What the form passes in; `asSeen` turns it into `InChannel` for the backend call.
 */
interface FromChannel<Body> extends OfNamespace {
  /** As the form has shown it. */
  channel: ChannelDetail
  bodyParams: Body
}

interface InChannel<Body> extends OfGame {
  channelId: string
  bodyParams: Body
}

/** A playtest is for those who may see its channel: one that has become private must not open its builds to all. */
const asSeen =
  <Body, T>(create: BackendCall<InChannel<Body>, T>) =>
  ({ channel, bodyParams, ...caller }: FromChannel<Body>) => {
    // The ids come from the channel of the form, so the check and the creation concern the same
    // channel.
    const place = { ...caller, gameId: channel.game_id, channelId: channel.id }
    return actIfStill({
      read: () => once(fetchChannelById)(place),
      isStill: (now) => now.public === channel.public && !now.archived,
      act: () => create({ ...place, bodyParams }),
    })
  }

/**
 * Has a name of its own because `findMadeSchedule` derives its parameter type from it.
 */
const createSchedule = once(createScheduledPlaytest)

/** The schedule that the member has made so: the channel of its playtests leads there. */
async function findMadeSchedule({ bodyParams, ...game }: Parameters<typeof createSchedule>[0]) {
  // A failed lookup is returned as it is. Finding no channel, or one without a schedule, is a
  // success with undefined.
  const playtest = await findMadeChannel('playtest', { ...game, bodyParams })
  if (isLeft(playtest)) return playtest
  const scheduleId = playtest.right?.schedule_id
  if (!scheduleId) return right(undefined)
  const found = await once(fetchScheduledPlaytestDetail)({ ...game, scheduleId })
  const { dtstart, rrule, channel_id } = bodyParams
  // The same name is not enough: a schedule with another start, rule or source channel gives
  // undefined.
  return mapRight(found, (schedule) => {
    const isAlike =
      schedule.dtstart === dtstart && schedule.rrule === rrule && schedule.channel_id === channel_id
    return isAlike ? schedule : undefined
  })
}

export const useCreatePlaytestOf = mutation(
  asSeen(makeNamed(once(createPlaytestChannel), (playtest) => findMadeChannel('playtest', playtest))),
  { gives: 'reply' },
)
/**
 * The lookup goes by way of the playtest channel, as a schedule is not searched by name here.
 */
export const useCreateScheduleOf = mutation(
  asSeen(makeNamed(createSchedule, (schedule) => findMadeSchedule(schedule))),
  { gives: 'reply' },
)
