/** Renames the folder of a build. The build's records are inside it and move along. */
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
  /** False if the folder may contain other things than the build. */
  ownsFolder(control: Control): Promise<boolean>
}

/** Also succeeds if there is no such control. */
export async function renameFolder(
  { locks, ...parts }: RenamingParts,
  { controlId, name }: Renaming,
): Promise<Result<unknown, null>> {
  const { controls, states, usedFolders, ownsFolder } = parts
  const control = controls.getControl(controlId)
  if (!control) return right(null)
  const isFree = path.isAbsolute(name) && usedFolders.findUser(name, controlId) === null
  if (!isFree || !(await ownsFolder(control))) return left(makeDMFolderRefused(name))
  // Running work on the build would continue with the old path.
  const { own, children } = states.makeImmediateDownloadStateTree(controlId)
  if (![own, ...children].every(isIdleExecute)) return left(makeDMFolderRefused(name))
  // Work that begins during the renaming would not find the build. The lock for verifications prevents it: a build
  // that is being verified can be neither played nor removed.
  const moving = locks.verifyMap.run(controlId, null, () => moveFolder(parts, control, path.resolve(name)))
  return moving ?? left(makeDMFolderRefused(name))
}

async function moveFolder(
  { controls, progressCache }: Pick<RenamingParts, 'controls' | 'progressCache'>,
  control: Control,
  appDirectory: string,
): Promise<Result<unknown, null>> {
  await progressCache.endWrites(control)
  // Saved first, so that the hub finds the build again if it ends before the new path is saved.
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
  // DLC is in the same folder, but its controls still have the old path, so it is forgotten.
  for (const child of controls.childrenOf(control.controlId)) void controls.removeControl(child.controlId)
  await controls.saveControl({ ...control, appDirectory })
  return right(null)
}

/** For the start of the hub: it may have ended while it was renaming folders. */
export async function finishRenamings(controls: Controls): Promise<void> {
  for (const { renamedTo, ...control } of controls.listControls()) {
    if (renamedTo === undefined) continue
    const appDirectory = [control.appDirectory, renamedTo].find((folder) => existsSync(folder))
    // If their drive is disconnected, neither folder is found, and the next start looks again.
    if (appDirectory !== undefined) await controls.noteControl({ ...control, appDirectory })
  }
}
