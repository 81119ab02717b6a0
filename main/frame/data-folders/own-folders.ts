/** Which folders the hub may remove with everything in them. */
import { realpath } from 'node:fs/promises'
import path from 'node:path'

import { resolveInside } from '../../files/inside.ts'
import type { Machine } from '../hub.ts'
import { readVariable } from '../read-variable.ts'

/** Members keep other things beside the cache of smart builds, so it has a folder that is all its own. */
export const CACHE_FOLDER_NAME = 'kelvo-hub-cache'

const MEMBERS_FOLDERS = ['Desktop', 'Documents', 'Downloads', 'Music', 'Pictures', 'Videos']
const SYSTEM_FOLDERS = [
  'SystemRoot',
  'ProgramFiles',
  'ProgramFiles(x86)',
  'ProgramData',
  'AppData',
  'LocalAppData',
]

const withoutLinks = (folder: string) => realpath(folder).catch(() => folder)

/**
 * A build may have been put right into one of the member's or the system's folders, beside everything else that is
 * there. The path itself may be a link, since only the link would go; a link on the way to it is followed.
 */
export async function isOnlyTheHubs(
  folder: string,
  { env, homeDir }: Pick<Machine, 'env' | 'homeDir'>,
): Promise<boolean> {
  const resolved = path.resolve(folder)
  const parent = path.dirname(resolved)
  if (!path.isAbsolute(folder) || parent === resolved) return false
  const target = path.join(await withoutLinks(parent), path.basename(resolved))
  const foreignPlaces = [
    homeDir,
    ...MEMBERS_FOLDERS.map((name) => path.join(homeDir, name)),
    ...SYSTEM_FOLDERS.map((name) => readVariable(env, name)).filter((place) => place !== undefined),
  ]
  const realPlaces = await Promise.all(foreignPlaces.map(withoutLinks))
  return [...foreignPlaces, ...realPlaces].every(
    (place) => path.relative(target, place) !== '' && resolveInside(target, place) === null,
  )
}
