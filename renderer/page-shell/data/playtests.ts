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
import { allPages, fetchState, mutation, once, orGone, retried } from '../../foundation/backend/backend.ts'

export const useCreatePlaytest = mutation(once(createPlaytestChannel), { gives: 'reply' })
export const useStartPlaytest = mutation(once(startPlaytest), { start: false })
export const useStopPlaytest = mutation(once(stopPlaytest), { start: false })

export const usePlaytestParticipantList = fetchState(retried(fetchChannelParticipantList))
export const useAllPlaytestParticipantList = allPages(retried(fetchChannelParticipantList))

export const useCreateScheduledPlaytest = mutation(once(createScheduledPlaytest), { gives: 'reply' })
export const useDeleteScheduledPlaytest = mutation(orGone(once(deleteScheduledPlaytest)), { start: false })
export const useGetScheduledPlaytestDetail = fetchState(retried(fetchScheduledPlaytestDetail))

export const useGetPlaytestReport = fetchState(retried(fetchPlaytestReportByTrack))
