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
import type { ChannelPlaytestState } from '../../../shared/api/channels/records.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import {
  actIfStill,
  allPages,
  fetchState,
  mutation,
  once,
  orGone,
  retried,
} from '../../foundation/backend/backend.ts'
import type { BackendCall, Caller } from '../../foundation/backend/backend.ts'

export const useCreatePlaytest = mutation(once(createPlaytestChannel), { gives: 'reply' })

interface OnePlaytest extends Caller {
  namespace: string | number
  gameId: string | number
  channelId: string | number
}

interface Step {
  from: ChannelPlaytestState
  to: ChannelPlaytestState
}

/** A colleague, or the clock, may have moved the playtest on already. Sending it again would change its times. */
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

export const useStartPlaytest = mutation(moveOn({ from: 'upcoming', to: 'in_progress' }, once(startPlaytest)))
export const useStopPlaytest = mutation(moveOn({ from: 'in_progress', to: 'completed' }, once(stopPlaytest)))

export const usePlaytestParticipantList = fetchState(retried(fetchChannelParticipantList))
export const useAllPlaytestParticipantList = allPages(retried(fetchChannelParticipantList))

export const useCreateScheduledPlaytest = mutation(once(createScheduledPlaytest), { gives: 'reply' })
export const useDeleteScheduledPlaytest = mutation(orGone(once(deleteScheduledPlaytest)), { start: false })
export const useGetScheduledPlaytestDetail = fetchState(retried(fetchScheduledPlaytestDetail))

export const useGetPlaytestReport = fetchState(retried(fetchPlaytestReportByTrack))
