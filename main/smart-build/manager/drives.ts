/**
 * Members keep builds, and the cache, on drives that come and go. The tool takes a folder whose drive is away for an
 * empty one, and what it then says of a build is wrong.
 */
import { mkdir } from 'node:fs/promises'

import type { SmartBuildError } from '../../../shared/installers/smart-build-channels.ts'
import { hasNoPlace } from '../../build-downloader/folders/folders.ts'
import { buildIsAway, cacheIsAway } from './failures.ts'
import type { Job } from './jobs.ts'
import type { SmartBuildManagerOptions, SmartBuildManagerState } from './state.ts'

export type Drives = ReturnType<typeof makeDrives>

export function makeDrives(
  state: SmartBuildManagerState,
  { findFolder, smartBuildControlBindingMap: bindings }: SmartBuildManagerOptions,
) {
  const isAway = async (folder: string) => (await findFolder(folder)) === 'out of reach'

  async function tellIfAway(
    { key, signal }: Job,
    step: SmartBuildError['job'],
    isMissing: (folder: string) => Promise<boolean>,
  ): Promise<boolean> {
    const folder = bindings.getById(key)?.pathStaging
    const isBuildAway = folder !== undefined && (await isMissing(folder))
    if (!isBuildAway && !(await hasNoPlace(findFolder, state.cache.folder))) return false
    if (!signal.aborted) state.tellError(key, isBuildAway ? buildIsAway(step) : cacheIsAway(step))
    return true
  }

  return {
    isAway,
    /** False while the folder's drive is away: the cache must not be created again on another drive. */
    async makeFolder(folder: string): Promise<boolean> {
      if (await hasNoPlace(findFolder, folder)) return false
      await mkdir(folder, { recursive: true }).catch(() => {})
      return true
    },
    /** True, and told, when a check of the build can say nothing. */
    stopCheck: (job: Job, step: 'Verify' | 'Repair'): Promise<boolean> => tellIfAway(job, step, isAway),
    /** True, and told, when an install cannot go on. It is paused, so that the member can do so once the drive is back. */
    async pauseInstall(job: Job, step: 'Download' | 'Staging', { isNew = false } = {}): Promise<boolean> {
      const isMissing = (folder: string) => hasNoPlace(findFolder, folder, { isNew })
      if (!(await tellIfAway(job, step, isMissing))) return false
      if (!job.signal.aborted) state.pauseBuild(job.key)
      return true
    },
  }
}
