/**
 * Earlier versions kept their data in one folder for the whole machine. This moves what is left there to the member's
 * own folder.
 */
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

/** Folders to which no other user of the machine can write. */
interface OwnFolders {
  storageDir: string
  homeDir: string
}

/** Never overwrites anything, and removes each source only after a complete copy. */
async function move({ from, to, name, homeDir }: Move): Promise<void> {
  const source = path.join(from, name)
  const target = path.join(to, name)
  if (!existsSync(source)) return
  try {
    if (!(await isInTheWay(source, target))) return await join(source, target, { storageDir: to, homeDir })
  } catch {
    // Everything merged so far is complete, and the next start continues from there.
  }
  console.error(`Cannot move ${name} from ${from} to ${to}`)
}

/** A link is moved as a link: its target does not belong to the hub. */
const isOldFolder = async (source: string) => (await lstat(source)).isDirectory()

/**
 * Existing folders are merged, since the hub creates some of them before the import. Only a file with different
 * content is a conflict.
 */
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

/** Compares the sizes first: most different files differ in size, so they need not be read. */
async function isSameFile(source: string, target: string): Promise<boolean> {
  const [{ size }, known] = [await stat(source), await stat(target)]
  return size === known.size && (await readFile(source)).equals(await readFile(target))
}

async function join(source: string, target: string, own: OwnFolders): Promise<void> {
  if (!existsSync(target)) {
    await copyWhole(source, target, own)
  } else if (await isOldFolder(source)) {
    for (const name of await readdir(source)) {
      if (!UNSAFE_NAMES.has(nameOf(name))) await join(path.join(source, name), path.join(target, name), own)
    }
  }
  await rm(source, { recursive: true, force: true })
}

/**
 * Copies under a temporary name first, so that the next start does not take an interrupted copy for the member's data.
 */
async function copyWhole(source: string, target: string, own: OwnFolders): Promise<void> {
  const copy = target + COPY_ENDING
  await rm(copy, { recursive: true, force: true })
  // Links are copied as they are, since a link from one file to another moves together with both.
  await cp(source, copy, { recursive: true, verbatimSymlinks: true })
  await removeUnsafe(copy, own)
  if (await lstat(copy).catch(() => null)) await renamePatiently(copy, target)
}

const COPY_ENDING = '.import'
/**
 * The first is a file that names a new folder for a build. In the second, a folder, the hub starts a command shell,
 * and Windows would prefer any shell that it finds there.
 */
const UNSAFE_NAMES = new Set(['lastsmartbuildrenaming.json', '.lock'])
/** Windows ignores capitals in file names. */
const nameOf = (place: string): string => path.basename(place, COPY_ENDING).toLowerCase()

/**
 * Every user of the machine can write to the old folder, so this leaves out everything that the hub would act upon by
 * itself at its next start. It checks the copy, because nobody else can change that any more.
 */
async function removeUnsafe(place: string, own: OwnFolders): Promise<void> {
  if (await isUnsafe(place, own)) return rm(place, { recursive: true })
  if (!(await lstat(place)).isDirectory()) return
  for (const name of await readdir(place)) await removeUnsafe(path.join(place, name), own)
}

async function isUnsafe(place: string, own: OwnFolders): Promise<boolean> {
  if ((await lstat(place)).isSymbolicLink()) {
    const target = path.resolve(path.dirname(place), await readlink(place))
    if (!isInside(own.storageDir, target)) return true
  }
  if (nameOf(place) === 'androiddir.json') return !(await namesOwnSDK(place, own))
  return UNSAFE_NAMES.has(nameOf(place)) || isUnfinishedMove(place)
}

/** The hub runs the adb of this SDK, so the SDK must belong to the member and must not come from the old folder. */
async function namesOwnSDK(file: string, { storageDir, homeDir }: OwnFolders): Promise<boolean> {
  const { value } = await loadImpl(file, AndroidSDKDirCodec)
  return value !== null && isInside(homeDir, value.path) && !isInside(path.dirname(storageDir), value.path)
}

/**
 * True for the record of an unfinished move of the cache. The hub would continue the move, and anybody could thereby
 * write files into any folder of the member.
 */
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
  /** Paths below this folder are rewritten. */
  machineRoot: string
  defaultDir: string
}

/** Returns the part of a path below the machine root, or null for any other path. Ignores capitals in Windows paths. */
function belowRoot(folder: string, machineRoot: string): string | null {
  const isWindowsPath = /^[a-z]:|^\\\\/i.test(machineRoot)
  const comparable = (text: string) => (isWindowsPath ? text.replaceAll('/', '\\').toLowerCase() : text)
  const root = machineRoot.replace(/[\\/]+$/, '')
  const rest = folder.slice(root.length)
  const isBelow = comparable(folder).startsWith(comparable(root)) && (rest === '' || /^[\\/]/.test(rest))
  return isBelow ? rest : null
}

/** Returns the same object when no path points below the machine root. */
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

/** Leaves a file as it is if it cannot be read or holds something else. */
async function updateDbDirectory(file: string, relocation: Relocation): Promise<void> {
  const { value } = await loadImpl(file, DirectoryMapCodec)
  if (!value) return
  const relocated = relocate(value, relocation)
  if (relocated !== value) await syncImpl(file, relocated)
}

export const ImportProgramDataHelper = { import: importLeftovers, move, updateDbDirectory }
