/** Decides which folders the hub may remove with everything in them. */
import { realpath } from 'node:fs/promises'
import path from 'node:path'

import { isInside, pathKey } from '../../files/inside.ts'
import type { Machine } from '../hub.ts'
import { readVariable } from '../read-variable.ts'

/**
 * Members keep other files in the folder that they choose for the cache of smart builds, so the cache gets its own
 * subfolder.
 */
export const CACHE_FOLDER_NAME = 'kelvo-hub-cache'

const PERSONAL_FOLDERS = [
  'Desktop',
  'Documents',
  'Downloads',
  'Library',
  'Movies',
  'Music',
  'Pictures',
  'Videos',
]
/**
 * Variables with the folders of OneDrive. Several may be set, and Windows moves the personal folders into the first
 * one that exists.
 */
const SYNCED_FOLDERS = ['OneDrive', 'OneDriveCommercial', 'OneDriveConsumer']
const SYSTEM_FOLDERS = [
  'SystemRoot',
  'ProgramFiles',
  'ProgramFiles(x86)',
  'ProgramData',
  'AppData',
  'LocalAppData',
]

/** The facts about the machine that show whether a folder belongs to the member or the system. */
export type FolderFacts = Pick<Machine, 'env' | 'homeDir' | 'personalFolders' | 'platform'>

function listForeignPlaces({ env, homeDir, personalFolders = [] }: FolderFacts): string[] {
  const placesNamed = (names: string[]) => names.flatMap((name) => readVariable(env, name) || [])
  const roots = [homeDir, ...placesNamed(SYNCED_FOLDERS)]
  const personal = roots.flatMap((root) => PERSONAL_FOLDERS.map((name) => path.join(root, name)))
  return [...roots, ...personal, ...personalFolders, ...placesNamed(SYSTEM_FOLDERS)]
}

const withoutLinks = (folder: string) => realpath(folder).catch(() => folder)

/**
 * False for a folder that belongs to the member or the system, or contains such a folder: a build may have been
 * installed right into it, beside everything else. The path itself may be a link, since only the link would be
 * removed; links on the way to it are followed.
 */
export async function isOnlyTheHubs(folder: string, machine: FolderFacts): Promise<boolean> {
  const resolved = path.resolve(folder)
  const parent = path.dirname(resolved)
  if (!path.isAbsolute(folder) || parent === resolved) return false
  const keyOf = (place: string) => pathKey(place, machine.platform)
  const target = keyOf(path.join(await withoutLinks(parent), path.basename(resolved)))
  const foreignPlaces = listForeignPlaces(machine)
  const realPlaces = await Promise.all(foreignPlaces.map(withoutLinks))
  return [...foreignPlaces, ...realPlaces]
    .map(keyOf)
    .every((place) => path.relative(target, place) !== '' && !isInside(target, place))
}
