/**
 * Records of downloads and plays, for usage reports and for support. The functions resolve when the record is on disk.
 */
import type { HelperLogReport } from '../../../shared/installers/helper-log.ts'
import type { PlayTelemetryReport, TelemetryReport } from '../../../shared/installers/telemetry.ts'
import {
  downloadHelperLogProxy,
  downloadTelemetryProxy,
  playTelemetryProxy,
} from '../../foundation/proxies/proxies.ts'

/** Zero bytes keep the known number. */
export async function addOrUpdateTelemetry(report: TelemetryReport): Promise<void> {
  await downloadTelemetryProxy.addOrUpdateTelemetry(report)
  await downloadTelemetryProxy.syncDirectory()
}

/** Missing fields keep their values. */
export async function addOrUpdateHelperLog(report: HelperLogReport): Promise<void> {
  await downloadHelperLogProxy.addOrUpdateHelperLog(report)
  await downloadHelperLogProxy.syncDirectory()
}

export async function addOrUpdatePlayTelemetry(report: PlayTelemetryReport): Promise<void> {
  await playTelemetryProxy.addOrUpdateTelemetry(report)
}

export const getPlayTelemetryByControlId = ({ controlId }: { controlId: string }) =>
  playTelemetryProxy.getTelemetryByControlId(controlId)
