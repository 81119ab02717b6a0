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

/** Tells which drive a folder lies on. The system's own number for a drive changes from start to start. */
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
 * Members keep builds behind links, and on drives that come and go: what cannot be reached now is not gone. Some drives
 * leave an empty folder behind, in which all builds seem to be missing. So it is remembered on which drives they were.
 */
export async function makeFindFolder({ file, clock }: { file: string; clock: Clock }): Promise<FindFolder> {
  const storage = makeStoreFile(dictionary(text), { main: () => file }, clock)
  /** The mount points of folders with builds, as far as those lie on other drives than the system's. */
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
    // The first build may still be on its way there.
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
 * For a folder that is still to come: on a drive that is away it cannot be made, and another drive must not get it. Of a
 * build that the member has just asked for, nothing can be there yet, so all folders above it may have been removed.
 */
export async function hasNoPlace(
  findFolder: FindFolder,
  folder: string,
  { isNew = false } = {},
): Promise<boolean> {
  const isAway = async () => (await findFolder(folder)) === 'out of reach'
  if (!(await isAway())) return false
  // The member may have removed the folder above it by hand.
  await mkdir(path.dirname(folder), { recursive: isNew }).catch(() => {})
  return isAway()
}
