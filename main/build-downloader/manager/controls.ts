/** Changes to what is known of a control, apart from installing and removing its files. */
import { existsSync } from 'node:fs'
import { lstat, mkdir, rename, symlink, unlink } from 'node:fs/promises'
import path from 'node:path'

import { isLeft, left, right, tryCatchAsync } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Control } from '../../../shared/installers/control.ts'
import { makeDirectoryError } from '../../../shared/frame/directories.ts'
import type { DirectoryErrorRecord } from '../../../shared/frame/directories.ts'
import { childrenOf } from './download-states.ts'
import type { ManagerState } from './manager-state.ts'

/** Forgets a control and the DLC on top of it. Its files stay. */
export async function removeControl(state: ManagerState, controlId: string): Promise<void> {
  const control = state.controls.get(controlId)
  if (!control) return
  for (const child of childrenOf(state, controlId)) void removeControl(state, child.controlId)
  state.controls.delete(controlId)
  await state.sync()
  state.events.control.emit('delete', { controlId, control })
}

/** Offers the build for a repair. */
export async function markBroken(state: ManagerState, controlId: string): Promise<Result<unknown, null>> {
  const control = state.controls.get(controlId)
  const progress = control && (await state.progressCache.load(control))
  if (!progress) return left(null)
  const { error } = await state.progressCache.hardSync(control, { ...progress, status: 'broken' })
  return error ? left(error) : right(null)
}

interface Renaming {
  controlId: string
  /** The folder's new full path. */
  name: string
}

/** The records about the build lie in its folder and move along. */
export function renameFolder(
  state: ManagerState,
  { controlId, name }: Renaming,
): Promise<Result<unknown, null>> {
  return tryCatchAsync(
    async () => {
      const control = state.controls.get(controlId)
      if (!control) return null
      await state.progressCache.endWrites(control)
      await noteRenaming(state, control, name)
      // DLC lies in the same folder under records of its own, which still name the old one.
      for (const child of childrenOf(state, controlId)) void removeControl(state, child.controlId)
      await state.saveControl({ ...control, appDirectory: name })
      return null
    },
    (error) => error,
  )
}

/** Noted first, so that a hub that ends before the new path is saved finds its build again. */
async function noteRenaming(state: ManagerState, control: Control, name: string): Promise<void> {
  const { controlId } = control
  state.controls.set(controlId, { ...control, renamedTo: name })
  await state.sync()
  try {
    await rename(control.appDirectory, name)
  } catch (error) {
    state.controls.set(controlId, control)
    await state.sync()
    throw error
  }
}

/** For the start: an earlier hub may have ended while it was renaming folders. */
export async function finishRenamings(state: ManagerState): Promise<void> {
  for (const { renamedTo, ...control } of state.controls.values()) {
    if (renamedTo === undefined) continue
    const hasMoved = !existsSync(control.appDirectory) && existsSync(renamedTo)
    const appDirectory = hasMoved ? renamedTo : control.appDirectory
    state.controls.set(control.controlId, { ...control, appDirectory })
    await state.sync()
  }
}

const noPermission = () => makeDirectoryError({ type: 'permission', payload: null })

export async function createLinkDirectory({
  appDirectory,
  linkPath,
}: {
  appDirectory: string
  linkPath: string
}): Promise<Result<DirectoryErrorRecord | null, null>> {
  const parent = await tryCatchAsync(() => mkdir(path.dirname(linkPath), { recursive: true }), noPermission)
  if (isLeft(parent)) return parent
  return tryCatchAsync(
    // Systems other than Windows take no notice of the type.
    async () => (await symlink(appDirectory, linkPath, 'junction'), null),
    () => null,
  )
}

/** Removes a link only: a real folder in its place stays, with all that it holds. */
export function removeLinkDirectory({
  linkPath,
}: {
  linkPath: string
}): Promise<Result<DirectoryErrorRecord, null>> {
  return tryCatchAsync(async () => {
    if (!(await lstat(linkPath)).isSymbolicLink()) throw new Error('This is not a link')
    await unlink(linkPath)
    return null
  }, noPermission)
}
