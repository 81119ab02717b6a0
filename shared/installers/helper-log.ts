/** The last known state of every download that ever ran here, for support. */
import { channelTable, endpoint, publication } from '../bridge/channels.ts'
import { anything, nameOf, nothing, nullable, optional, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'

/** The paused state is "PAUSE" here and "PAUSED" in the download telemetry. */
export const HelperLogStatusEnum = Enum('DOWNLOADING', 'FINISH', 'PAUSE', 'REMOVED')

export const HELPER_LOG_DETAILS = [
  'namespace',
  'gameId',
  'buildId',
  'versionId',
  'channelId',
  'channelName',
  'trackId',
  'trackName',
  'directory',
] as const

export const HelperLogCodec = record(
  {
    controlId: text,
    namespace: text,
    gameId: text,
    versionId: text,
    buildId: text,
    status: nameOf(HelperLogStatusEnum),
    /** Empty, like the track, when the build came from none. */
    channelId: text,
    channelName: text,
    trackId: text,
    trackName: text,
    directory: text,
    /** ISO 8601 in UTC. */
    datetime: text,
  },
  'HelperLog',
)
export type HelperLog = TypeOf<typeof HelperLogCodec>

export const HelperLogReportCodec = record(
  {
    controlId: text,
    status: nameOf(HelperLogStatusEnum),
    namespace: optional(text),
    gameId: optional(text),
    versionId: optional(text),
    buildId: optional(text),
    channelId: optional(text),
    channelName: optional(text),
    trackId: optional(text),
    trackName: optional(text),
    directory: optional(text),
  },
  'HelperLogReport',
)
export type HelperLogReport = TypeOf<typeof HelperLogReportCodec>

export const DownloadHelperLogChannels = channelTable('/module/DownloadHelperLog', {
  addOrUpdateHelperLog: endpoint(HelperLogReportCodec),
  getHelperLogByControlId: endpoint(text, nullable(HelperLogCodec)),
  syncDirectory: endpoint(anything),
  onChange: publication(nothing),
})
