/** Giving a build's folder another name. The records about the build lie in it and move along. */
import { existsSync } from 'node:fs'
import { rename } from 'node:fs/promises'
import path from 'node:path'

import { left, right, tryCatchAsync } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Control } from '../../../shared/installers/control.ts'
import { isIdleExecute } from '../../../shared/installers/download-rules.ts'
import { makeDMFolderRefused } from '../../../shared/installers/store-errors.ts'
import type { UsedFolders } from '../folders/folders.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import type { Controls } from './controls.ts'
import type { DownloadStates } from './download-states.ts'

export interface Renaming {
  controlId: string
  /** The folder's new full path. */
  name: string
}

interface RenamingParts {
  controls: Controls
  states: Pick<DownloadStates, 'makeImmediateDownloadStateTree'>
  progressCache: Pick<ProgressCache, 'endWrites'>
  usedFolders: Pick<UsedFolders, 'findUser'>
  /** False when other things than the build may lie in its folder. */
  ownsFolder(control: Control): Promise<boolean>
}

/** Null also when there was nothing to rename. */
export async function renameFolder(
  { controls, states, progressCache, usedFolders, ownsFolder }: RenamingParts,
  { controlId, name }: Renaming,
): Promise<Result<unknown, null>> {
  const control = controls.getControl(controlId)
  if (!control) return right(null)
  const isFree = path.isAbsolute(name) && usedFolders.findUser(name, controlId) === null
  if (!isFree || !(await ownsFolder(control))) return left(makeDMFolderRefused(name))
  // What works on the build would go on under the old name.
  const { own, children } = states.makeImmediateDownloadStateTree(controlId)
  if (![own, ...children].every(isIdleExecute)) return left(makeDMFolderRefused(name))
  return tryCatchAsync(
    async () => {
      await progressCache.endWrites(control)
      await move(controls, control, path.resolve(name))
      // DLC lies in the same folder under records of its own, which still name the old one.
      for (const child of controls.childrenOf(controlId)) void controls.removeControl(child.controlId)
      await controls.saveControl({ ...control, appDirectory: name })
      return null
    },
    (error) => error,
  )
}

/** Noted first, so that a hub that ends before the new path is saved finds its build again. */
async function move(controls: Controls, control: Control, name: string): Promise<void> {
  await controls.noteControl({ ...control, renamedTo: name })
  try {
    await rename(control.appDirectory, name)
  } catch (error) {
    await controls.noteControl(control)
    throw error
  }
}

/** For the start: an earlier hub may have ended while it was renaming folders. */
export async function finishRenamings(controls: Controls): Promise<void> {
  for (const { renamedTo, ...control } of controls.listControls()) {
    if (renamedTo === undefined) continue
    const hasMoved = !existsSync(control.appDirectory) && existsSync(renamedTo)
    await controls.noteControl({ ...control, appDirectory: hasMoved ? renamedTo : control.appDirectory })
  }
}
