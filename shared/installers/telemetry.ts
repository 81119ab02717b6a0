/** Start times of downloads and games, for the usage reports. */
import { channelTable, endpoint, publication } from '../bridge/channels.ts'
import { anything, nameOf, nothing, nullable, number, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'

export const TelemetryStatusEnum = Enum('DOWNLOADING', 'FINISH', 'PAUSED')

const downloadFields = {
  controlId: text,
  /** The bytes that had been downloaded when the record was last updated. */
  downloaded: number,
  namespace: text,
  gameId: text,
  buildId: text,
  status: nameOf(TelemetryStatusEnum),
}

export const TelemetryReportCodec = record(downloadFields, 'TelemetryReport')
export type TelemetryReport = TypeOf<typeof TelemetryReportCodec>

/** `datetime` is the time of the last update, in ISO 8601 and UTC. */
export const TelemetryCodec = record({ ...downloadFields, datetime: text }, 'Telemetry')
export type Telemetry = TypeOf<typeof TelemetryCodec>

export const DownloadTelemetryChannels = channelTable('/module/DownloadTelemetry', {
  addOrUpdateTelemetry: endpoint(TelemetryReportCodec),
  getTelemetryByControlId: endpoint(text, nullable(TelemetryCodec)),
  syncDirectory: endpoint(anything),
  onChange: publication(nothing),
})

const playFields = { controlId: text, gameId: text, buildId: text, channelId: text, userId: text }

export const PlayTelemetryReportCodec = record(playFields, 'PlayTelemetryReport')
export type PlayTelemetryReport = TypeOf<typeof PlayTelemetryReportCodec>

export const PlayTelemetryCodec = record({ ...playFields, datetime: text }, 'PlayTelemetry')
export type PlayTelemetry = TypeOf<typeof PlayTelemetryCodec>

export const PlayTelemetryChannels = channelTable('/module/PlayTelemetry', {
  addOrUpdateTelemetry: endpoint(PlayTelemetryReportCodec),
  getTelemetryByControlId: endpoint(text, nullable(PlayTelemetryCodec)),
  onChange: publication(nothing),
})
