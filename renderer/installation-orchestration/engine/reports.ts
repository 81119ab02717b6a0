/**
 * Reports and logs of the engine. No decision depends on them, and a report that fails never stops an install or
 * uninstall.
 */
import type { HelperLogReport } from '../../../shared/installers/helper-log.ts'
import type { TelemetryReport } from '../../../shared/installers/telemetry.ts'
import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { fileLogger, reportTo } from '../../foundation/logging/page-logger.ts'
import {
  diagnosticLogProxy,
  downloadManagerProxy,
  downloadTelemetryProxy,
  sendComputeTimeAndSize,
} from '../../foundation/proxies/proxies.ts'
import type { BuildBinding } from '../installed/mirrors.ts'
import type { BuildJob } from './build-job.ts'
import { addOrUpdateHelperLog, addOrUpdateTelemetry } from './telemetry.ts'

export const logStep = (step: string, message: object): void =>
  fileLogger({ scope: `[ActionApi] / ${step}`, message })

export const logFailure = (step: string, message: object): void =>
  fileLogger({ scope: `[ActionApi] / ${step}`, type: 'error', message })

export const reportCheck = reportTo('[ActionApi] / Check build usability')

async function quietly(...reports: Promise<unknown>[]): Promise<void> {
  for (const { status, ...end } of await Promise.allSettled(reports)) {
    if (status === 'rejected') logFailure('report', end)
  }
}

/** With zero bytes, the number that was already reported is kept. */
const beginDownload = (build: Omit<TelemetryReport, 'downloaded' | 'status'>) =>
  addOrUpdateTelemetry({ ...build, downloaded: 0, status: 'DOWNLOADING' })

/** Reports to the studio how much was downloaded since the start or the last pause, and how long that took. */
async function endDownload(
  controlId: string,
  status: 'PAUSED' | 'FINISH',
  apiAsyncParam: APIAsyncParam,
): Promise<void> {
  const begun = await downloadTelemetryProxy.getTelemetryByControlId(controlId)
  if (begun?.status !== 'DOWNLOADING') return
  // Undefined for smart builds.
  const downloaded = (await downloadManagerProxy.getWrittenLocalData(controlId))?.data.written
  // Saved before sending: a download that still has the status DOWNLOADING is reported as interrupted when the hub
  // quits.
  await addOrUpdateTelemetry({ ...begun, downloaded: downloaded ?? 0, status })
  const apiParam = await APIAsyncParam.toAPIParam(apiAsyncParam)
  if (downloaded === undefined || !apiParam) return
  const downloadedSize = downloaded - begun.downloaded
  await sendComputeTimeAndSize({ ...begun, apiParam, downloadedSize, isFinished: status === 'FINISH' })
}

/** Call it before the installer gets the build. */
export async function reportDownload(
  { action: { gameInfo, to } }: BuildJob,
  controlId: string,
  directory: string,
) {
  const build = { controlId, namespace: gameInfo.namespace, gameId: gameInfo.game.id, buildId: to.build.id }
  const origin = {
    channelId: to.channel?.id ?? '',
    channelName: to.channel?.name ?? '',
    trackId: to.track?.id ?? '',
    trackName: to.track?.name ?? '',
  }
  const log: HelperLogReport = {
    ...build,
    ...origin,
    versionId: to.version.id,
    directory,
    status: 'DOWNLOADING',
  }
  await quietly(beginDownload(build), addOrUpdateHelperLog(log))
}

export const reportSmartInstall = ({ action: { to } }: BuildJob): Promise<void> =>
  quietly(
    diagnosticLogProxy.writeLog(`Install smartbuild track ${to.track?.id ?? ''} with build ${to.build.id}`),
  )

/** The helper log already has the build's channel and track. */
const describeBuild = ({ controlId, criteria }: BuildBinding) => ({
  controlId,
  namespace: criteria.namespace ?? '',
  gameId: criteria.gameId,
  buildId: criteria.buildId,
})

export function reportResumption(binding: BuildBinding, directory: string): Promise<void> {
  const build = describeBuild(binding)
  const versionId = binding.criteria.gameVersionId
  const log: HelperLogReport = { ...build, versionId, directory, status: 'DOWNLOADING' }
  return quietly(beginDownload(build), addOrUpdateHelperLog(log))
}

export function logPause(binding: BuildBinding, directory: string): Promise<void> {
  const versionId = binding.criteria.gameVersionId
  const log: HelperLogReport = { ...describeBuild(binding), versionId, directory, status: 'PAUSE' }
  return quietly(addOrUpdateHelperLog(log))
}

/** Call it when the download has stopped. */
export const reportPausedDownload = (controlId: string, apiAsyncParam: APIAsyncParam): Promise<void> =>
  quietly(endDownload(controlId, 'PAUSED', apiAsyncParam))

export const reportFinish = (controlId: string, apiAsyncParam: APIAsyncParam): Promise<void> =>
  quietly(
    endDownload(controlId, 'FINISH', apiAsyncParam),
    addOrUpdateHelperLog({ controlId, status: 'FINISH' }),
  )

export const reportRemoval = (controlId: string): Promise<void> =>
  quietly(addOrUpdateHelperLog({ controlId, status: 'REMOVED' }))
