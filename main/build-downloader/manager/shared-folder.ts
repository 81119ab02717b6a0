/**
 * Earlier versions of the hub could install two builds into one folder. Removing one must not delete the other's files.
 */
import type { Control } from '../../../shared/installers/control.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import { pathKey } from '../../files/inside.ts'
import type { UsedFolders } from '../folders/folders.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import type { Controls } from './controls.ts'
import type { ManagerLockViews } from './manager-locks.ts'

interface SharedFolderParts {
  locks: Pick<ManagerLockViews, 'uninstallMap'>
  controls: Pick<Controls, 'getControl' | 'childrenOf'>
  progressCache: Pick<ProgressCache, 'load'>
  usedFolders: Pick<UsedFolders, 'findSharers'>
  platform: NodePlatform
}

/**
 * Prepares the record of a build that is about to be removed: takes out all files that another build has as well, so
 * that they are kept.
 */
export async function spareSharedFiles(
  { locks, controls, progressCache, usedFolders, platform }: SharedFolderParts,
  { controlId, parentControlId, appDirectory }: Control,
  progress: ProgressRecord,
): Promise<void> {
  const others = usedFolders
    .findSharers(appDirectory, parentControlId ?? controlId)
    // If both builds are being removed, neither needs its files.
    .filter((other) => !locks.uninstallMap.isLocked(other))
  if (others.length === 0) return

  const shared = new Set<string>()
  for (const other of others) {
    const control = controls.getControl(other)
    for (const owner of [control, ...controls.childrenOf(other)]) {
      const record = owner && (await progressCache.load(owner))
      // The downloader cannot list the files of a smart build. Any of these files may belong to it, so all are kept.
      if (!record) return void Object.assign(progress, { files: {}, obsoleteFiles: {} })
      for (const filePath of Object.keys(record.files)) shared.add(pathKey(filePath, platform))
    }
  }
  const isOwn = ([filePath]: [string, unknown]) => !shared.has(pathKey(filePath, platform))
  const pickOwn = (files: object) => Object.fromEntries(Object.entries(files).filter(isOwn))
  Object.assign(progress, { files: pickOwn(progress.files), obsoleteFiles: pickOwn(progress.obsoleteFiles) })
}
