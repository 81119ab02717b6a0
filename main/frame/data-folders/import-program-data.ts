/** Earlier versions kept their data in one folder for the whole machine. What is left there moves to the member's. */
import { existsSync } from 'node:fs'
import { cp, lstat, readdir, readFile, readlink, rm, stat } from 'node:fs/promises'
import path from 'node:path'

import { anyRecord } from '../../../shared/core/codec.ts'
import { AndroidSDKDirCodec } from '../../../shared/devkits/android/records.ts'
import { DirectoryMapCodec } from '../../../shared/frame/directories.ts'
import type { DirectoryMap } from '../../../shared/frame/directories.ts'
import { isInside } from '../../files/inside.ts'
import { loadImpl, syncImpl } from '../../files/single-file.ts'
import { renamePatiently } from '../../files/write-file.ts'

interface Move {
  from: string
  to: string
  name: string
  homeDir: string
}

/** Folders in which nobody else on the machine can put anything. */
interface OwnFolders {
  storageDir: string
  homeDir: string
}

/** Never overwrites, and removes each source only after a full copy. */
async function move({ from, to, name, homeDir }: Move): Promise<void> {
  const source = path.join(from, name)
  const target = path.join(to, name)
  if (!existsSync(source)) return
  try {
    if (!(await isInTheWay(source, target))) return await join(source, target, { storageDir: to, homeDir })
  } catch {
    // What has been joined so far is whole, and the next start goes on from there.
  }
  console.error(`Cannot move ${name} from ${from} to ${to}`)
}

/** A link there is moved as a link: what it leads to is not the hub's to take. */
const isOldFolder = async (source: string) => (await lstat(source)).isDirectory()

/** The folders are there before anything is imported, so they join. Only a file with another content is a conflict. */
async function isInTheWay(source: string, target: string): Promise<boolean> {
  if (!existsSync(target)) return false
  const [isFolder, hasFolder] = [await isOldFolder(source), (await stat(target)).isDirectory()]
  if (isFolder !== hasFolder) return true
  if (!isFolder) return !(await isSameFile(source, target))
  for (const name of await readdir(source)) {
    if (await isInTheWay(path.join(source, name), path.join(target, name))) return true
  }
  return false
}

/** Most differ in length already, and none needs to be read for that. */
async function isSameFile(source: string, target: string): Promise<boolean> {
  const [{ size }, known] = [await stat(source), await stat(target)]
  return size === known.size && (await readFile(source)).equals(await readFile(target))
}

async function join(source: string, target: string, own: OwnFolders): Promise<void> {
  if (!existsSync(target)) {
    await copyWhole(source, target, own)
  } else if (await isOldFolder(source)) {
    for (const name of await readdir(source)) {
      if (!ORDERS.has(nameOf(name))) await join(path.join(source, name), path.join(target, name), own)
    }
  }
  await rm(source, { recursive: true, force: true })
}

/** A copy that is cut off must not look like the member's data at the next start. */
async function copyWhole(source: string, target: string, own: OwnFolders): Promise<void> {
  const copy = target + COPY_ENDING
  await rm(copy, { recursive: true, force: true })
  // As they are, since links that lead from one file to another move along with both.
  await cp(source, copy, { recursive: true, verbatimSymlinks: true })
  await removeOrders(copy, own)
  if (await lstat(copy).catch(() => null)) await renamePatiently(copy, target)
}

const COPY_ENDING = '.import'
/**
 * The first names a folder that takes the place of a build's. In the other one the hub starts a command shell, and
 * Windows would prefer any that lies there.
 */
const ORDERS = new Set(['lastsmartbuildrenaming.json', '.lock'])
/** Windows finds a file whatever the capitals of its name. */
const nameOf = (place: string): string => path.basename(place, COPY_ENDING).toLowerCase()

/**
 * Everybody on the machine can write to the old folder. What the hub would act upon by itself at its next start may come
 * from any of them, and is left out. Only the copy can't be changed any more after it was looked at.
 */
async function removeOrders(place: string, own: OwnFolders): Promise<void> {
  if (await isOrder(place, own)) return rm(place, { recursive: true })
  if (!(await lstat(place)).isDirectory()) return
  for (const name of await readdir(place)) await removeOrders(path.join(place, name), own)
}

async function isOrder(place: string, own: OwnFolders): Promise<boolean> {
  if ((await lstat(place)).isSymbolicLink()) {
    const target = path.resolve(path.dirname(place), await readlink(place))
    if (!isInside(own.storageDir, target)) return true
  }
  if (nameOf(place) === 'androiddir.json') return !(await namesOwnSDK(place, own))
  return ORDERS.has(nameOf(place)) || isUnfinishedMove(place)
}

/** The hub runs the adb in it, which must be none that has come along from the old folder. */
async function namesOwnSDK(file: string, { storageDir, homeDir }: OwnFolders): Promise<boolean> {
  const { value } = await loadImpl(file, AndroidSDKDirCodec)
  return value !== null && isInside(homeDir, value.path) && !isInside(path.dirname(storageDir), value.path)
}

/** The hub would go on with it, and put files of anybody's into whatever folder the record names. */
async function isUnfinishedMove(file: string): Promise<boolean> {
  if (nameOf(file) !== 'dblocalcachedirectory.json') return false
  const { value } = await loadImpl(file, anyRecord)
  return value !== null && 'movedFrom' in value
}

async function importLeftovers(programDataDir: string, storageDir: string, homeDir: string): Promise<void> {
  if (!existsSync(programDataDir)) return
  for (const name of ['appdata', 'selfUpdaterBin']) {
    await move({ from: programDataDir, to: storageDir, name, homeDir })
  }
}

interface Relocation {
  /** Paths in this area are rewritten. */
  machineRoot: string
  defaultDir: string
}

/** The part of a path below the machine root, or null for a path elsewhere. Windows paths ignore case. */
function belowRoot(folder: string, machineRoot: string): string | null {
  const isWindowsPath = /^[a-z]:|^\\\\/i.test(machineRoot)
  const comparable = (text: string) => (isWindowsPath ? text.replaceAll('/', '\\').toLowerCase() : text)
  const root = machineRoot.replace(/[\\/]+$/, '')
  const rest = folder.slice(root.length)
  const isBelow = comparable(folder).startsWith(comparable(root)) && (rest === '' || /^[\\/]/.test(rest))
  return isBelow ? rest : null
}

/** Gives the same record when nothing points into the machine's area. */
export function relocate(directories: DirectoryMap, { machineRoot, defaultDir }: Relocation): DirectoryMap {
  const isOld = (folder: string) => belowRoot(folder, machineRoot) !== null
  const { map, default: chosen } = directories
  if (!isOld(chosen) && !map.some((entry) => isOld(entry.path))) return directories
  const newRoot = defaultDir.replace('\\apps', '')
  return {
    ...directories,
    default: isOld(chosen) ? defaultDir : chosen,
    map: map.map((entry) => {
      const rest = belowRoot(entry.path, machineRoot)
      return rest === null ? entry : { ...entry, path: newRoot + rest }
    }),
  }
}

/** A file that can't be read, or that holds something else, stays as it is. */
async function updateDbDirectory(file: string, relocation: Relocation): Promise<void> {
  const { value } = await loadImpl(file, DirectoryMapCodec)
  if (!value) return
  const relocated = relocate(value, relocation)
  if (relocated !== value) await syncImpl(file, relocated)
}

export const ImportProgramDataHelper = { import: importLeftovers, move, updateDbDirectory }
