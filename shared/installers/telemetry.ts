/** When downloads and games were started, for the usage reports. */
import { anything, list, nameOf, nothing, nullable, number, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'
import { onChangeChannel, storeEndpoint } from './store-channels.ts'

export const TelemetryStatusEnum = Enum('DOWNLOADING', 'FINISH', 'PAUSED')

const downloadFields = {
  controlId: text,
  /** Bytes from the network that were written when the record last started to count. */
  downloaded: number,
  namespace: text,
  gameId: text,
  buildId: text,
  status: nameOf(TelemetryStatusEnum),
}

export const TelemetryReportCodec = record(downloadFields, 'TelemetryReport')
export type TelemetryReport = TypeOf<typeof TelemetryReportCodec>

/** `datetime` is the time of the last report, ISO 8601 in UTC. */
export const TelemetryCodec = record({ ...downloadFields, datetime: text }, 'Telemetry')
export type Telemetry = TypeOf<typeof TelemetryCodec>
export const TelemetryArrayCodec = list(TelemetryCodec)

const DOWNLOAD_PREFIX = '/module/DownloadTelemetry'

export const DownloadTelemetryChannels = {
  addOrUpdateTelemetry: storeEndpoint(DOWNLOAD_PREFIX, 'addOrUpdateTelemetry', TelemetryReportCodec, nothing),
  getTelemetryByControlId: storeEndpoint(
    DOWNLOAD_PREFIX,
    'getTelemetryByControlId',
    text,
    nullable(TelemetryCodec),
  ),
  syncDirectory: storeEndpoint(DOWNLOAD_PREFIX, 'syncDirectory', anything, nothing),
  onChange: onChangeChannel(DOWNLOAD_PREFIX),
}

const playFields = { controlId: text, gameId: text, buildId: text, channelId: text, userId: text }

export const PlayTelemetryReportCodec = record(playFields, 'PlayTelemetryReport')
export type PlayTelemetryReport = TypeOf<typeof PlayTelemetryReportCodec>

export const PlayTelemetryCodec = record({ ...playFields, datetime: text }, 'PlayTelemetry')
export type PlayTelemetry = TypeOf<typeof PlayTelemetryCodec>

const PLAY_PREFIX = '/module/PlayTelemetry'

export const PlayTelemetryChannels = {
  addOrUpdateTelemetry: storeEndpoint(PLAY_PREFIX, 'addOrUpdateTelemetry', PlayTelemetryReportCodec, nothing),
  getTelemetryByControlId: storeEndpoint(
    PLAY_PREFIX,
    'getTelemetryByControlId',
    text,
    nullable(PlayTelemetryCodec),
  ),
  onChange: onChangeChannel(PLAY_PREFIX),
}
