/** Which folders the hub may remove with everything in them. */
import { realpath } from 'node:fs/promises'
import path from 'node:path'

import { isInside, pathKey } from '../../files/inside.ts'
import type { Machine } from '../hub.ts'
import { readVariable } from '../read-variable.ts'

/** Members keep other things beside the cache of smart builds, so it has a folder that is all its own. */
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
/** Windows moves the member's folders into the first of these that there is, and names them all. */
const SYNCED_FOLDERS = ['OneDrive', 'OneDriveCommercial', 'OneDriveConsumer']
const SYSTEM_FOLDERS = [
  'SystemRoot',
  'ProgramFiles',
  'ProgramFiles(x86)',
  'ProgramData',
  'AppData',
  'LocalAppData',
]

/** The machine as far as it tells whose a folder is. */
export type FolderFacts = Pick<Machine, 'env' | 'homeDir' | 'personalFolders' | 'platform'>

function listForeignPlaces({ env, homeDir, personalFolders = [] }: FolderFacts): string[] {
  const placesNamed = (names: string[]) => names.flatMap((name) => readVariable(env, name) || [])
  const roots = [homeDir, ...placesNamed(SYNCED_FOLDERS)]
  const personal = roots.flatMap((root) => PERSONAL_FOLDERS.map((name) => path.join(root, name)))
  return [...roots, ...personal, ...personalFolders, ...placesNamed(SYSTEM_FOLDERS)]
}

const withoutLinks = (folder: string) => realpath(folder).catch(() => folder)

/**
 * A build may have been put right into one of the member's or the system's folders, beside everything else that is
 * there. The path itself may be a link, since only the link would go; a link on the way to it is followed.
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
