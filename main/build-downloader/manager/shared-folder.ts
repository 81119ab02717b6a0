/**
 * Earlier versions of the hub could install two builds into one folder. Work on one must not damage the other unnoticed.
 */
import type { BuildInfoManifest } from '../../../shared/api/build-info/records.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import { pathKey } from '../../files/inside.ts'
import type { UsedFolders } from '../folders/folders.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import type { Controls } from './controls.ts'
import type { ManagerLockViews } from './manager-locks.ts'

interface SharedFolderParts {
  controls: Pick<Controls, 'getControl' | 'childrenOf'>
  progressCache: Pick<ProgressCache, 'load'>
  usedFolders: Pick<UsedFolders, 'findSharers'>
}

interface SparingParts extends SharedFolderParts {
  locks: Pick<ManagerLockViews, 'uninstallMap'>
  platform: NodePlatform
}

/**
 * Prepares the record of a build that is about to be removed: takes out all files that another build has as well, so
 * that they are kept.
 */
export async function spareSharedFiles(
  { locks, controls, progressCache, usedFolders, platform }: SparingParts,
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

/**
 * Marks the other builds in the folder as broken before this one is installed over their files. Returns false if that
 * could not be saved.
 */
export async function markSharersBroken(
  {
    controls,
    progressCache,
    usedFolders,
  }: SharedFolderParts & { progressCache: Pick<ProgressCache, 'hardSync'> },
  { controlId, parentControlId, appDirectory }: Control,
  { buildId }: BuildInfoManifest,
): Promise<boolean> {
  for (const other of usedFolders.findSharers(appDirectory, parentControlId ?? controlId)) {
    const control = controls.getControl(other)
    const record = control && (await progressCache.load(control))
    if (!record || record.status === 'removing' || record.buildId === buildId) continue
    const { error } = await progressCache.hardSync(control, { ...record, status: 'broken' })
    if (!error) continue
    // This install does not begin, so the other build is as complete as before.
    await progressCache.hardSync(control, record)
    return false
  }
  return true
}
