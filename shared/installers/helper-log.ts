/** The last known state of every download on this machine, for the support team. */
import { channelTable, endpoint, publication } from '../bridge/channels.ts'
import { anything, nameOf, nothing, nullable, optional, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'

/** "PAUSE" is right: only the download telemetry calls this state "PAUSED". */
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
    /** The channel and track fields are empty if the build was not installed from a track. */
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
