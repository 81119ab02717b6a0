import type { Clock } from '../../../shared/core/clock.ts'
import type { Telemetry } from '../../../shared/installers/telemetry.ts'
import { sendComputeTimeAndSize } from '../../../shared/installers/usage-report.ts'
import type { APIParam } from '../../../shared/request/api-param.ts'
import type { DownloadManager } from '../manager/download-manager.ts'
import type { DownloadTelemetryMap } from './telemetry-maps.ts'

export interface UnfinishedDownloads {
  apiParam: APIParam
  downloadingTelemetries: readonly Telemetry[]
  downloadManagerRes: Pick<DownloadManager, 'pauseInstallation' | 'getWrittenLocalData'>
  downloadTelemetryMap: DownloadTelemetryMap
  clock?: Clock
}

/** Pauses every download that is interrupted when the hub quits, and reports how much it has downloaded. */
export async function sendUnfinishedTelemetry({
  apiParam,
  downloadingTelemetries,
  downloadManagerRes: manager,
  downloadTelemetryMap,
  clock,
}: UnfinishedDownloads): Promise<void> {
  await Promise.all(
    downloadingTelemetries.map(async (telemetry) => {
      const { controlId, namespace, gameId, buildId, datetime, downloaded } = telemetry
      void manager.pauseInstallation({ controlId })
      const summary = await manager.getWrittenLocalData(controlId)
      if (!summary) return
      const { written } = summary.data
      // When the download is resumed, only the bytes after this have to be reported.
      downloadTelemetryMap.addOrUpdate({ ...telemetry, downloaded: written, status: 'PAUSED' })
      const downloadedSize = written - downloaded
      const report = { apiParam, namespace, gameId, buildId, datetime, downloadedSize, isFinished: false }
      await sendComputeTimeAndSize(report, clock)
    }),
  )
}
