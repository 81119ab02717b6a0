/**
 * Making and removing the files and folders of a build, never beyond its base folder. A link on the way leads beyond
 * it: what lies behind counts as absent when the build is compared, stays when it is removed, and gives way to a real
 * folder when it is written.
 */
import type { Stats } from 'node:fs'
import { chmod, lstat, mkdir, open, rename, rm, rmdir, stat } from 'node:fs/promises'
import path from 'node:path'

import { inTurn } from '../../../shared/core/in-turn.ts'
import { findLinkOnWay, isInside, resolveInside } from '../../files/inside.ts'

/** For paths of a record that was checked when its install began. */
export function mustResolveInside(folder: string, relative: string): string {
  const target = resolveInside(folder, relative)
  if (!target) throw new Error(`The path ${JSON.stringify(relative)} leaves the folder of the build`)
  return target
}

const codeOf = (thrown: unknown) => (thrown as NodeJS.ErrnoException).code

/** Of the path itself: a link is neither a file nor a folder. Null when nothing is there. */
export async function tryLstat(target: string): Promise<Stats | null> {
  try {
    return await lstat(path.resolve(target))
  } catch (thrown) {
    if (codeOf(thrown) === 'ENOENT' || codeOf(thrown) === 'ENOTDIR') return null
    throw thrown
  }
}

/** The same for a file of the build, which is only there when no link leads to it. */
export async function lookInside(base: string, file: string): Promise<Stats | null> {
  const found = await tryLstat(file)
  return found && !(await findLinkOnWay(base, file)) ? found : null
}

/** For what the hub itself has put beside the build's files. Folders, and what lies behind a link, are not. */
export async function deleteFileInside(base: string, file: string): Promise<void> {
  const found = await lookInside(base, file)
  if (found && !found.isDirectory()) await rm(file, { force: true, maxRetries: 3 })
}

/** True when the folder was there, was empty and is gone. */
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
 * Climbs from an emptied folder towards the base, which itself always stays. One that is gone already does not end
 * the climb: an earlier one may have been cut off there. True when the first folder was removed.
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

/** The base must exist already: a drive that has gone is never replaced by a new folder of its name. */
export async function ensureDirUpToBasepath(target: string, base: string): Promise<void> {
  let folder = path.resolve(base)
  const way = path.relative(folder, path.resolve(target))
  // The member may have made the build's own folder a link to another drive.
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

/** Version control leaves files that nobody may write. */
export async function makeWritable(file: string, found: Stats | null): Promise<void> {
  if (!found?.isFile() || (found.mode & OWNER_WRITES) !== 0) return
  // Another member's file stays as it is, and whoever writes to it hears why not.
  await chmod(file, found.mode | OWNER_WRITES).catch(() => {})
}

/** True when the file had to be made. One that is there can be written afterwards. */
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

/**
 * Only the member can have put there what stands in the way. It keeps its content under another name: "maps" becomes
 * "maps (kept)".
 */
const makeRoom = (place: string, wanted: 'isFile' | 'isDirectory', make: () => Promise<unknown>) =>
  makeRoomInTurn(async () => {
    for (;;) {
      const found = await tryLstat(place)
      // What another transfer has made meanwhile must not give way itself.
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
