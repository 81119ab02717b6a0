/** What is noted of downloads and plays, for the usage reports and for support. Each note is on disk once it is taken. */
import type { HelperLogReport } from '../../../shared/installers/helper-log.ts'
import type { PlayTelemetryReport, TelemetryReport } from '../../../shared/installers/telemetry.ts'
import {
  downloadHelperLogProxy,
  downloadTelemetryProxy,
  playTelemetryProxy,
} from '../../foundation/proxies/proxies.ts'

/** Zero bytes keep what is known. */
export async function addOrUpdateTelemetry(report: TelemetryReport): Promise<void> {
  await downloadTelemetryProxy.addOrUpdateTelemetry(report)
  await downloadTelemetryProxy.syncDirectory()
}

/** What is left out, or known already, stays as it is. */
export async function addOrUpdateHelperLog(report: HelperLogReport): Promise<void> {
  await downloadHelperLogProxy.addOrUpdateHelperLog(report)
  await downloadHelperLogProxy.syncDirectory()
}

export async function addOrUpdatePlayTelemetry(report: PlayTelemetryReport): Promise<void> {
  await playTelemetryProxy.addOrUpdateTelemetry(report)
}

export const getPlayTelemetryByControlId = ({ controlId }: { controlId: string }) =>
  playTelemetryProxy.getTelemetryByControlId(controlId)
