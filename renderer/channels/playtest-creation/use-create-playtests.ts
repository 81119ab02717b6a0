import {
  createPlaytestChannel,
  createScheduledPlaytest,
} from '../../../shared/api/channel-playtests/operations.ts'
import { fetchChannelById } from '../../../shared/api/channels/operations.ts'
import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { actIfStill, makeNamed, mutation, once } from '../../foundation/backend/backend.ts'
import type { BackendCall, OfGame, OfNamespace } from '../../foundation/backend/backend.ts'
import { findMadeChannel } from '../../page-shell/data/calls/channels.ts'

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
    const place = { ...caller, gameId: channel.game_id, channelId: channel.id }
    return actIfStill({
      read: () => once(fetchChannelById)(place),
      isStill: (now) => now.public === channel.public && !now.archived,
      act: () => create({ ...place, bodyParams }),
    })
  }

export const useCreatePlaytestOf = mutation(
  asSeen(makeNamed(once(createPlaytestChannel), (playtest) => findMadeChannel('playtest', playtest))),
  { gives: 'reply' },
)
export const useCreateScheduleOf = mutation(asSeen(once(createScheduledPlaytest)), { gives: 'reply' })
