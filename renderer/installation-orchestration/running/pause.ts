import { isRight } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { SmartBuildProgress } from '../../../shared/installers/smart-build-channels.ts'
import type { ProgressSmartBuild } from '../../../shared/installers/smart-build-stores.ts'
import type { APIAsyncParam } from '../../../shared/request/api-param.ts'
import {
  downloadManagerProxy,
  smartBuildControlBindingProxy,
  smartBuildManagerProxy,
} from '../../foundation/proxies/proxies.ts'
import { folderOf } from '../engine/installers.ts'
import { remember } from '../engine/memory.ts'
import { logPause, reportPausedDownload } from '../engine/reports.ts'
import type { OfBuild } from '../installed/mirrors.ts'
import { takeLatestDownload } from './build-news.ts'
import { addSavedProgress, NOTHING_YET } from './saved-progress.ts'

const toProgress = (news: SmartBuildProgress): ProgressSmartBuild => ({
  current_byte: news.current_byte ?? 0,
  total_byte: news.total_byte ?? 0,
  current_files: news.current,
  total_files: news.total,
})

export interface PauseRequest extends OfBuild {
  /** Paused by the hub, because the studio refuses the files. */
  isRefused?: boolean
}

export async function pauseBuild(
  { binding, isRefused = false }: PauseRequest,
  { apiAsyncParam }: { apiAsyncParam: APIAsyncParam },
): Promise<Result<unknown, unknown>> {
  const { controlId } = binding
  remember(controlId, { isPausedByMember: true, isRefused })
  await logPause(binding, await folderOf(controlId))
  const controlBinding = await smartBuildControlBindingProxy.getById(controlId)
  if (!controlBinding) {
    const paused = await downloadManagerProxy.pauseInstallation({ controlId })
    if (isRight(paused)) void reportPausedDownload(controlId, apiAsyncParam)
    return paused
  }
  const reached = addSavedProgress(controlBinding.progress, takeLatestDownload(controlId))
  // Without a progress the installer would drop the download.
  const progress = reached ? toProgress(reached) : NOTHING_YET
  return smartBuildManagerProxy.cancelProgress({ controlId, controlBinding, progress })
}
