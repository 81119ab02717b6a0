/**
 * Members keep builds and the cache on removable drives. If the drive of a folder is disconnected, the tool takes the
 * folder for an empty one, and what it reports about the build is wrong.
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
    /** False if the folder's drive is disconnected, because the cache must not be created on another drive instead. */
    async makeFolder(folder: string): Promise<boolean> {
      if (await hasNoPlace(findFolder, folder)) return false
      await mkdir(folder, { recursive: true }).catch(() => {})
      return true
    },
    /** True if a drive is disconnected, so that the build cannot be checked. The member is told. */
    stopCheck: (job: Job, step: 'Verify' | 'Repair'): Promise<boolean> => tellIfAway(job, step, isAway),
    /**
     * True if a drive is disconnected, so that an install cannot continue. The member is told, and can resume the
     * install once the drive is back.
     */
    async pauseInstall(job: Job, step: 'Download' | 'Staging', { isNew = false } = {}): Promise<boolean> {
      const isMissing = (folder: string) => hasNoPlace(findFolder, folder, { isNew })
      if (!(await tellIfAway(job, step, isMissing))) return false
      if (!job.signal.aborted) state.pauseBuild(job.key)
      return true
    },
  }
}
