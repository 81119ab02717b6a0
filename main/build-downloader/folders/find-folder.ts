import { lstat, mkdir, stat } from 'node:fs/promises'
import path from 'node:path'

import type { Clock } from '../../../shared/core/clock.ts'
import { dictionary, text } from '../../../shared/core/codec.ts'
import type { FolderState } from '../../../shared/installers/installation-directories.ts'
import { makeStoreFile } from '../../files/store-file.ts'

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

/**
 * Identifies the drive of a folder by its mount point, because the system's own number for a drive may change with
 * each start.
 */
async function findMountPoint(folder: string): Promise<string> {
  const { dev } = await stat(folder)
  let mountPoint = folder
  for (;;) {
    const above = path.dirname(mountPoint)
    if (above === mountPoint || (await stat(above)).dev !== dev) return mountPoint
    mountPoint = above
  }
}

export type FindFolder = (folder: string) => Promise<FolderState>

/**
 * Members keep builds behind links and on removable drives, so a folder that cannot be reached is not necessarily
 * gone. Some drives leave an empty folder behind when they are disconnected, in which all builds seem to be missing.
 * That is why the hub remembers the drive of each folder with builds.
 */
export async function makeFindFolder({ file, clock }: { file: string; clock: Clock }): Promise<FindFolder> {
  const storage = makeStoreFile(dictionary(text), { main: () => file }, clock)
  /** The mount points of folders with builds, except for those on the system's drive. */
  const drives = new Map(Object.entries((await storage.load()) ?? {}))

  async function noteDrive(parent: string): Promise<void> {
    const mountPoint = await findMountPoint(parent)
    const isPlain = mountPoint === path.parse(mountPoint).root
    if (drives.get(parent) === (isPlain ? undefined : mountPoint)) return
    if (isPlain) drives.delete(parent)
    else drives.set(parent, mountPoint)
    storage.save(Object.fromEntries(drives))
  }

  async function isOnItsDrive(parent: string): Promise<boolean> {
    const known = drives.get(parent)
    // If the first build in a folder is just being installed, it does not exist yet. Its drive must be remembered
    // anyway.
    if (known === undefined) await noteDrive(parent).catch(() => {})
    return known === undefined || known === (await findMountPoint(parent).catch(() => null))
  }

  return async (folder) => {
    const parent = path.dirname(path.resolve(folder))
    if (await isFolder(folder)) {
      await noteDrive(parent).catch(() => {})
      return 'there'
    }
    const isGone = (await isNothing(folder)) && (await isFolder(parent)) && (await isOnItsDrive(parent))
    return isGone ? 'gone' : 'out of reach'
  }
}

/**
 * True if a folder that is to be created is on a drive that is not connected: it must not be created on another drive
 * instead. For a new build (`isNew`), all folders above it may have been removed, so they are created again.
 */
export async function hasNoPlace(
  findFolder: FindFolder,
  folder: string,
  { isNew = false } = {},
): Promise<boolean> {
  const isAway = async () => (await findFolder(folder)) === 'out of reach'
  if (!(await isAway())) return false
  // The member may have removed the parent folder by hand.
  await mkdir(path.dirname(folder), { recursive: isNew }).catch(() => {})
  return isAway()
}
