/** Reports the duration and the size of a download to the backend. The page and the main process both use this. */
import { updateTenantUsage } from '../api/tenant-manager/operations.ts'
import type { TenantUsage } from '../api/tenant-manager/records.ts'
import { systemClock } from '../core/clock.ts'
import type { Clock } from '../core/clock.ts'
import { isLeft, left, right } from '../core/result.ts'
import type { Result } from '../core/result.ts'
import type { APIParam } from '../request/api-param.ts'
import { withStandardizedRetry } from '../request/request-retry.ts'

interface TenantUsageRequest {
  apiParam: APIParam
  namespace: string
  tenantData: TenantUsage
}

export const postUpdateTenantUsageWithRetry = (request: TenantUsageRequest, clock?: Clock) =>
  withStandardizedRetry(() => updateTenantUsage(request), clock)

export interface DownloadReport {
  apiParam: APIParam
  namespace: string
  gameId: string
  buildId: string
  /** When the download started, in ISO 8601. */
  datetime: string
  /** In bytes. */
  downloadedSize: number
  isFinished: boolean
}

/** Sends the duration first, and the size only if that succeeded. */
export async function sendComputeTimeAndSize(
  { apiParam, namespace, gameId, buildId, datetime, downloadedSize, isFinished }: DownloadReport,
  clock: Clock = systemClock,
): Promise<Result<null, true>> {
  const seconds = Math.round((clock.now() - Date.parse(datetime)) / 1000)
  const metrics = [
    { metric_name: 'download_time', value: `${seconds}s` },
    { metric_name: 'download_size', value: String(downloadedSize) },
  ] as const
  for (const metric of metrics) {
    const tenantData = {
      game_id: gameId,
      build_id: buildId,
      metric_name: metric.metric_name,
      resource_name: 'desktop_app',
      value: metric.value,
      is_success: isFinished,
    } as const
    const sent = await postUpdateTenantUsageWithRetry({ apiParam, namespace, tenantData }, clock)
    if (isLeft(sent)) return left(null)
  }
  return right(true)
}
