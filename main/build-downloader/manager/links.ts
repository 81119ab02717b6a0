/** Links to the folders of builds, which the member finds where they like. */
import { lstat, mkdir, symlink, unlink } from 'node:fs/promises'
import path from 'node:path'

import { isLeft, left, tryCatchAsync } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { makeDirectoryError } from '../../../shared/frame/directories.ts'
import type { DirectoryErrorRecord } from '../../../shared/frame/directories.ts'

const noPermission = () => makeDirectoryError({ type: 'permission', payload: null })

export async function createLinkDirectory({
  appDirectory,
  linkPath,
}: {
  appDirectory: string
  linkPath: string
}): Promise<Result<DirectoryErrorRecord | null, null>> {
  if (!path.isAbsolute(appDirectory) || !path.isAbsolute(linkPath)) return left(noPermission())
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
