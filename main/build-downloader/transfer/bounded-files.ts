/**
 * Creates and removes the files and folders of a build, never outside its base folder. A link inside the base folder
 * leads outside, so the files behind it belong to the member: they count as missing when the build is compared, are
 * kept when it is removed, and the link is replaced by a real folder when the build writes there.
 */
import type { Stats } from 'node:fs'
import { chmod, lstat, mkdir, open, rename, rm, rmdir, stat } from 'node:fs/promises'
import path from 'node:path'

import { inTurn } from '../../../shared/core/in-turn.ts'
import { findLinkOnWay, isInside, resolveInside } from '../../files/inside.ts'

/** For paths from a record that was already checked when its install began. Throws if the path leads outside. */
export function mustResolveInside(folder: string, relative: string): string {
  const target = resolveInside(folder, relative)
  if (!target) throw new Error(`The path ${JSON.stringify(relative)} leaves the folder of the build`)
  return target
}

const codeOf = (thrown: unknown) => (thrown as NodeJS.ErrnoException).code

/** Does not follow links: a link is neither a file nor a folder. Null if nothing is there. */
export async function tryLstat(target: string): Promise<Stats | null> {
  try {
    return await lstat(path.resolve(target))
  } catch (thrown) {
    if (codeOf(thrown) === 'ENOENT' || codeOf(thrown) === 'ENOTDIR') return null
    throw thrown
  }
}

/** Like `tryLstat`, but also null if there is a link on the way from the base folder to the file. */
export async function lookInside(base: string, file: string): Promise<Stats | null> {
  const found = await tryLstat(file)
  return found && !(await findLinkOnWay(base, file)) ? found : null
}

/** For files that the hub itself has created beside the build's files. Keeps folders, and anything behind a link. */
export async function deleteFileInside(base: string, file: string): Promise<void> {
  const found = await lookInside(base, file)
  if (found && !found.isDirectory()) await rm(file, { force: true, maxRetries: 3 })
}

/** True if the folder existed, was empty and has been removed. */
export async function deleteDirIfEmpty(target: string): Promise<boolean> {
  const folder = path.resolve(target)
  try {
    if (!(await tryLstat(folder))?.isDirectory()) return false
    await rmdir(folder)
    return true
  } catch {
    return false
  }
}

/**
 * Removes an empty folder and then its empty parents, but never the base folder. Also continues past folders that are
 * already gone, because an earlier removal may have been interrupted there. True if the first folder was removed.
 */
export async function deleteDirUpToBasePath(target: string, base: string): Promise<boolean> {
  const basePath = path.resolve(base)
  const first = path.resolve(target)
  if (!isInside(basePath, first) || (await findLinkOnWay(basePath, first))) return false
  const isRemoved = await deleteDirIfEmpty(first)
  let folder = first
  while (isInside(basePath, folder) && (await isGoneOnceEmpty(folder))) folder = path.dirname(folder)
  return isRemoved
}

const isGoneOnceEmpty = async (folder: string): Promise<boolean> =>
  (await deleteDirIfEmpty(folder)) || (await tryLstat(folder).catch(() => true)) === null

export async function deleteFileUpToBasePath(target: string, base: string): Promise<void> {
  const file = path.resolve(target)
  const found = await lookInside(base, file)
  if (found && !found.isFile()) return
  if (found) await rm(file, { force: true, maxRetries: 3 })
  await deleteDirUpToBasePath(path.dirname(file), base)
}

/**
 * Rejects if the base folder is missing. It may be on a disconnected drive, and must not be created on another one
 * instead.
 */
export async function ensureDirUpToBasepath(target: string, base: string): Promise<void> {
  let folder = path.resolve(base)
  const way = path.relative(folder, path.resolve(target))
  // The build's own folder may be a link that the member has made to another drive.
  if (way === '' && (await stat(folder)).isDirectory()) return
  if (!isInside(folder, path.resolve(target))) {
    throw Object.assign(new Error(`There is no folder ${folder}`), { code: 'ENOENT' })
  }
  for (const name of way.split(path.sep)) {
    folder = path.join(folder, name)
    await ensureFolder(folder)
  }
}

async function ensureFolder(folder: string): Promise<void> {
  if ((await tryLstat(folder))?.isDirectory()) return
  try {
    await mkdir(folder)
  } catch (thrown) {
    if (codeOf(thrown) !== 'EEXIST') throw thrown
    await makeRoom(folder, 'isDirectory', () => mkdir(folder))
  }
}

const OWNER_WRITES = 0o200

/** Some version control systems mark their files as read-only. */
export async function makeWritable(file: string, found: Stats | null): Promise<void> {
  if (!found?.isFile() || (found.mode & OWNER_WRITES) !== 0) return
  // Fails for a file of another user. The write that follows then reports the reason.
  await chmod(file, found.mode | OWNER_WRITES).catch(() => {})
}

/** True if the file was created. An existing file stays as it is, but is made writable. */
export async function ensureFileForInstall(target: string, base: string): Promise<boolean> {
  const file = path.resolve(target)
  if (!isInside(path.resolve(base), file)) throw new Error(`${file} does not lie in the folder of the build`)
  const folder = path.dirname(file)
  if (folder !== path.resolve(base)) await ensureDirUpToBasepath(folder, base)
  const make = async () => (await open(file, 'wx')).close()
  try {
    await make()
    return true
  } catch (thrown) {
    if (codeOf(thrown) !== 'EEXIST' && codeOf(thrown) !== 'EISDIR') throw thrown
    const found = await tryLstat(file)
    if (found?.isFile()) {
      await makeWritable(file, found)
      return false
    }
    await makeRoom(file, 'isFile', make)
    return true
  }
}

const makeRoomInTurn = inTurn()

/** Whatever is in the way can only be the member's, so it is renamed and not deleted: "maps" becomes "maps (kept)". */
const makeRoom = (place: string, wanted: 'isFile' | 'isDirectory', make: () => Promise<unknown>) =>
  makeRoomInTurn(async () => {
    for (;;) {
      const found = await tryLstat(place)
      // Another transfer may have created it in the meantime, and that one must stay.
      if (found?.[wanted]()) return
      if (found && !(await deleteDirIfEmpty(place))) await rename(place, await findFreeName(place))
      try {
        await make()
        return
      } catch (thrown) {
        if (codeOf(thrown) !== 'EEXIST') throw thrown
      }
    }
  })

async function findFreeName(place: string): Promise<string> {
  let name = `${place} (kept)`
  for (let count = 2; await tryLstat(name); count++) name = `${place} (kept ${count})`
  return name
}
