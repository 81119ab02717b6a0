import { anything } from '../../core/codec.ts'
import { ChannelDetailCodec, PlaytestReportCodec, ScheduledPlaytestCodec } from '../channels/records.ts'
import type { ScheduledPlaytest } from '../channels/records.ts'
import { bodyParams, operation, rest } from '../operation/operation.ts'
import type { ListRange } from '../operation/operation.ts'
import { PlaytestParticipantResponseCodec } from './records.ts'

const GAME = 'channel/namespaces/{namespace}/games/{gameId}'
const CHANNEL = `${GAME}/channels/{channelId}`
const SCHEDULES = `${GAME}/playtest-schedules`

export interface NewPlaytestChannel {
  name: string
  description: string
  game_id: string
  public: boolean
  playtest: { state: 'upcoming' }
}

/** Turns the channel `channelId` into a playtest channel. */
export const createPlaytestChannel = operation(`POST ${CHANNEL}/playtests`, ChannelDetailCodec, {
  body: bodyParams<NewPlaytestChannel>,
})

/** Times are ISO 8601. */
export const startPlaytest = operation(`POST ${CHANNEL}/playtests/start`, anything, {
  body: bodyParams<{ start_time: string }>,
})
export const stopPlaytest = operation(`POST ${CHANNEL}/playtests/stop`, anything, {
  body: bodyParams<{ end_time: string }>,
})

export const fetchChannelParticipantList = operation(
  `GET ${CHANNEL}/participants`,
  PlaytestParticipantResponseCodec,
  { query: rest<ListRange>() },
)

export type NewSchedule = Omit<
  ScheduledPlaytest,
  'id' | 'created_by' | 'game_id' | 'playtest_id' | 'description'
> & { description?: string }

export const createScheduledPlaytest = operation(`POST ${SCHEDULES}`, ScheduledPlaytestCodec, {
  body: bodyParams<NewSchedule>,
})
export const fetchScheduledPlaytestDetail = operation(`GET ${SCHEDULES}/{scheduleId}`, ScheduledPlaytestCodec)
export const deleteScheduledPlaytest = operation(`DELETE ${SCHEDULES}/{scheduleId}`, anything)

export const fetchPlaytestReportByTrack = operation(
  `GET ${GAME}/playtest-reports/{trackId}`,
  PlaytestReportCodec,
)
