/** Making and removing the files and folders of a build, never beyond its base folder. */
import type { Stats } from 'node:fs'
import { lstat, mkdir, rm, rmdir, stat, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { isInside, resolveInside } from '../../files/inside.ts'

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

export const purgePath = (target: string): Promise<void> =>
  rm(path.resolve(target), { recursive: true, force: true, maxRetries: 3 })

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
  const isRemoved = isInside(basePath, first) && (await deleteDirIfEmpty(first))
  let folder = first
  while (isInside(basePath, folder) && (await isGoneOnceEmpty(folder))) folder = path.dirname(folder)
  return isRemoved
}

const isGoneOnceEmpty = async (folder: string): Promise<boolean> =>
  (await deleteDirIfEmpty(folder)) || (await tryLstat(folder).catch(() => true)) === null

export async function deleteFileUpToBasePath(target: string, base: string): Promise<void> {
  const file = path.resolve(target)
  const found = await tryLstat(file)
  if (found && !found.isFile()) return
  if (found) await rm(file, { force: true, maxRetries: 3 })
  await deleteDirUpToBasePath(path.dirname(file), base)
}

/** The base must exist already: a drive that has gone is never replaced by a new folder of its name. */
export async function ensureDirUpToBasepath(target: string, base: string): Promise<void> {
  const basePath = path.resolve(base)
  const folder = path.resolve(target)
  if (!isInside(basePath, folder)) {
    // The member may have made the build's own folder a link to another drive.
    if (folder === basePath && (await stat(basePath)).isDirectory()) return
    throw Object.assign(new Error(`There is no folder ${basePath}`), { code: 'ENOENT' })
  }
  const found = await tryLstat(folder)
  if (found?.isDirectory()) return
  if (found) await purgePath(folder)
  await ensureDirUpToBasepath(path.dirname(folder), basePath)
  try {
    await mkdir(folder)
  } catch (thrown) {
    // Files of one folder are made side by side.
    if (codeOf(thrown) !== 'EEXIST') throw thrown
  }
}

/** Whatever else stands at the path gives way to an empty file. True when the file had to be made. */
export async function ensureFileForInstall(target: string, base: string): Promise<boolean> {
  const file = path.resolve(target)
  const found = await tryLstat(file)
  if (found?.isFile()) return false
  if (!isInside(path.resolve(base), file)) throw new Error(`${file} does not lie in the folder of the build`)
  if (found) await purgePath(file)
  await ensureDirUpToBasepath(path.dirname(file), base)
  await writeFile(file, '', { flag: 'a' })
  return true
}
