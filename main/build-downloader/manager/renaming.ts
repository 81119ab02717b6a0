/** Giving a build's folder another name. The records about the build lie in it and move along. */
import { existsSync } from 'node:fs'
import path from 'node:path'

import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Control } from '../../../shared/installers/control.ts'
import { isIdleExecute } from '../../../shared/installers/download-rules.ts'
import { makeDMFolderRefused, makeDMSyncError } from '../../../shared/installers/store-errors.ts'
import { renamePatiently } from '../../files/write-file.ts'
import type { UsedFolders } from '../folders/folders.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import type { Controls } from './controls.ts'
import type { DownloadStates } from './download-states.ts'
import type { ManagerLocks } from './manager-locks.ts'

export interface Renaming {
  controlId: string
  /** The folder's new full path. */
  name: string
}

interface RenamingParts {
  locks: Pick<ManagerLocks, 'verifyMap'>
  controls: Controls
  states: Pick<DownloadStates, 'makeImmediateDownloadStateTree'>
  progressCache: Pick<ProgressCache, 'endWrites'>
  usedFolders: Pick<UsedFolders, 'findUser'>
  /** False when other things than the build may lie in its folder. */
  ownsFolder(control: Control): Promise<boolean>
}

/** Null also when there was nothing to rename. */
export async function renameFolder(
  { locks, ...parts }: RenamingParts,
  { controlId, name }: Renaming,
): Promise<Result<unknown, null>> {
  const { controls, states, usedFolders, ownsFolder } = parts
  const control = controls.getControl(controlId)
  if (!control) return right(null)
  const isFree = path.isAbsolute(name) && usedFolders.findUser(name, controlId) === null
  if (!isFree || !(await ownsFolder(control))) return left(makeDMFolderRefused(name))
  // What works on the build would go on under the old name.
  const { own, children } = states.makeImmediateDownloadStateTree(controlId)
  if (![own, ...children].every(isIdleExecute)) return left(makeDMFolderRefused(name))
  // And what begins meanwhile would find nothing there: as long as a build is being verified, it neither plays nor goes.
  const moving = locks.verifyMap.run(controlId, null, () => moveFolder(parts, control, path.resolve(name)))
  return moving ?? left(makeDMFolderRefused(name))
}

async function moveFolder(
  { controls, progressCache }: Pick<RenamingParts, 'controls' | 'progressCache'>,
  control: Control,
  appDirectory: string,
): Promise<Result<unknown, null>> {
  await progressCache.endWrites(control)
  // Noted first, so that a hub that ends before the new path is saved finds its build again.
  if (!(await controls.noteControl({ ...control, renamedTo: appDirectory }))) {
    await controls.noteControl(control)
    return left(makeDMSyncError('cannotWriteFile'))
  }
  try {
    await renamePatiently(control.appDirectory, appDirectory)
  } catch (error) {
    await controls.noteControl(control)
    return left(error)
  }
  // DLC lies in the same folder under records of its own, which still name the old one.
  for (const child of controls.childrenOf(control.controlId)) void controls.removeControl(child.controlId)
  await controls.saveControl({ ...control, appDirectory })
  return right(null)
}

/** For the start: an earlier hub may have ended while it was renaming folders. */
export async function finishRenamings(controls: Controls): Promise<void> {
  for (const { renamedTo, ...control } of controls.listControls()) {
    if (renamedTo === undefined) continue
    const appDirectory = [control.appDirectory, renamedTo].find((folder) => existsSync(folder))
    // Neither can be seen while their drive is away, and the next start looks again.
    if (appDirectory !== undefined) await controls.noteControl({ ...control, appDirectory })
  }
}
