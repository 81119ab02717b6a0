/** Creates and removes links to the folders of builds, in places that the member chooses. */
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
    // Only Windows uses the type.
    async () => (await symlink(appDirectory, linkPath, 'junction'), null),
    () => null,
  )
}

/** Only removes links. A real folder in the link's place is kept with its content. */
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
