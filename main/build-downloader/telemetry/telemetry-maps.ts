import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import type {
  PlayTelemetry,
  PlayTelemetryReport,
  Telemetry,
  TelemetryReport,
} from '../../../shared/installers/telemetry.ts'
import { makeControlKeyedStore } from '../../files/control-keyed-store.ts'
import type { ControlKeyedStore } from '../../files/control-keyed-store.ts'

export type DownloadTelemetryMap = ControlKeyedStore<Telemetry, TelemetryReport>
export type PlayTelemetryMap = ControlKeyedStore<PlayTelemetry, PlayTelemetryReport>

const nowText = (clock: Clock) => new Date(clock.now()).toISOString()

export const DownloadTelemetryMapHelper = {
  make: (clock: Clock = systemClock): DownloadTelemetryMap =>
    makeControlKeyedStore(({ controlId, downloaded, namespace, gameId, buildId, status }, known) => ({
      controlId,
      // A new download starts at 0, and a report of 0 bytes does not change the known value.
      downloaded: known ? (downloaded > 0 ? downloaded : known.downloaded) : 0,
      namespace,
      gameId,
      buildId,
      status,
      datetime: nowText(clock),
    })),
}

export const PlayTelemetryMapHelper = {
  make: (clock: Clock = systemClock): PlayTelemetryMap =>
    makeControlKeyedStore(({ controlId, gameId, buildId, channelId, userId }) => ({
      controlId,
      gameId,
      buildId,
      channelId,
      userId,
      datetime: nowText(clock),
    })),
}
