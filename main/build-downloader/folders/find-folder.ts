import { lstat, stat } from 'node:fs/promises'
import path from 'node:path'

import type { FolderState } from '../../../shared/installers/installation-directories.ts'

const isFolder = (place: string): Promise<boolean> =>
  stat(place).then(
    (found) => found.isDirectory(),
    () => false,
  )

const isNothing = (place: string): Promise<boolean> =>
  lstat(place).then(
    () => false,
    (thrown: unknown) => (thrown as NodeJS.ErrnoException).code === 'ENOENT',
  )

/** Members keep builds behind links, and on drives that come and go: what cannot be reached now is not gone. */
export async function findFolder(folder: string): Promise<FolderState> {
  if (await isFolder(folder)) return 'there'
  const isGone = (await isNothing(folder)) && (await isFolder(path.dirname(folder)))
  return isGone ? 'gone' : 'out of reach'
}
