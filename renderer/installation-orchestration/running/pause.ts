import type { Result } from '../../../shared/core/result.ts'
import type { SmartBuildProgress } from '../../../shared/installers/smart-build-channels.ts'
import type { ProgressSmartBuild } from '../../../shared/installers/smart-build-stores.ts'
import {
  downloadManagerProxy,
  SmartBuildControlBindingProxy,
  smartBuildManagerProxy,
} from '../../foundation/proxies/proxies.ts'
import { folderOf } from '../engine/installers.ts'
import { reportPause } from '../engine/reports.ts'
import type { BuildBinding } from '../installed/mirrors.ts'

const NOTHING_YET: ProgressSmartBuild = { current_byte: 0, total_byte: 0, current_files: 0, total_files: 0 }

const toProgress = (news: SmartBuildProgress): ProgressSmartBuild => ({
  current_byte: news.current_byte ?? 0,
  total_byte: news.total_byte ?? 0,
  current_files: news.current,
  total_files: news.total,
})

/** By control id: what the member has paused since the page was opened. Only they go on with it. */
export const pausedByMember = new Set<string>()

export interface PauseRequest {
  binding: BuildBinding
  /** Of a smart build, the last word of its download: the card shows it until the download goes on. */
  progressInfo?: SmartBuildProgress | null
}

export async function pauseBuild({ binding, progressInfo }: PauseRequest): Promise<Result<unknown, unknown>> {
  const { controlId } = binding
  await reportPause(binding, await folderOf(controlId))
  const controlBinding = await SmartBuildControlBindingProxy.getById(controlId)
  if (!controlBinding) return downloadManagerProxy.pauseInstallation({ controlId })
  // Without a progress the installer would drop the download.
  const progress = progressInfo ? toProgress(progressInfo) : (controlBinding.progress ?? NOTHING_YET)
  return smartBuildManagerProxy.cancelProgress({ controlId, controlBinding, progress })
}
