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
import type { Result } from '../../../shared/core/result.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { allPages, fetchState, mutation, once, orGone, retried } from '../../foundation/backend/backend.ts'

export const useCreatePlaytest = mutation(once(createPlaytestChannel), { gives: 'reply' })
const start = once(startPlaytest)
const stop = once(stopPlaytest)
type OnePlaytest = Omit<Parameters<typeof start>[0], 'bodyParams'>

/** A colleague, or the clock, may have moved it on already: then there is nothing to complain of. */
async function unlessReached(
  state: ChannelPlaytestState,
  { apiAsyncParam, namespace, gameId, channelId }: OnePlaytest,
  moved: Result<ExtendedFetchErrors, unknown>,
): Promise<Result<ExtendedFetchErrors, unknown>> {
  if (!isLeft(moved)) return moved
  const now = await once(fetchChannelById)({ apiAsyncParam, namespace, gameId, channelId })
  return !isLeft(now) && now.right.playtest?.state === state ? right(null) : moved
}

export const useStartPlaytest = mutation(async (playtest: Parameters<typeof start>[0]) =>
  unlessReached('in_progress', playtest, await start(playtest)),
)
export const useStopPlaytest = mutation(async (playtest: Parameters<typeof stop>[0]) =>
  unlessReached('completed', playtest, await stop(playtest)),
)

export const usePlaytestParticipantList = fetchState(retried(fetchChannelParticipantList))
export const useAllPlaytestParticipantList = allPages(retried(fetchChannelParticipantList))

export const useCreateScheduledPlaytest = mutation(once(createScheduledPlaytest), { gives: 'reply' })
export const useDeleteScheduledPlaytest = mutation(orGone(once(deleteScheduledPlaytest)), { start: false })
export const useGetScheduledPlaytestDetail = fetchState(retried(fetchScheduledPlaytestDetail))

export const useGetPlaytestReport = fetchState(retried(fetchPlaytestReportByTrack))
