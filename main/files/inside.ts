/**
 * Keeps the hub inside the folders that it fills. Paths from manifests, stored records and requests are data from
 * outside, and none of them may lead out of its folder.
 *
 * - Before you delete, move or write something: `const file = await resolveUnlinked(folder, inner)`. It also checks
 *   every folder on the way, because members replace folders of a build with links to places with files of their own.
 * - To read, start or merely name something: `resolveInside(folder, inner)`, which only compares the paths.
 *
 * Both return null for paths that the hub must not touch. The folder itself may be a link. It doesn't count as inside
 * itself.
 */
import { lstat } from 'node:fs/promises'
import path from 'node:path'

import type { NodePlatform } from '../../shared/frame/platforms.ts'

/**
 * True for everything below the folder, but not for the folder itself. `rules` can be the path rules of another
 * system.
 */
export function isInside(folder: string, target: string, rules: path.PlatformPath = path): boolean {
  const way = rules.relative(folder, target)
  return way !== '' && way !== '..' && !way.startsWith(`..${rules.sep}`) && !rules.isAbsolute(way)
}

/** Returns the absolute path, or null when it leaves the folder. */
export function resolveInside(folder: string, inner: string): string | null {
  if (inner.includes('\0')) return null
  const target = path.resolve(folder, inner)
  return isInside(folder, target) ? target : null
}

/**
 * Returns the absolute path, or null when it leaves the folder or leads through a link. Nothing has to exist there
 * yet. The last part of the path may itself be a link, because `rm` and `rename` act on the link and not on its
 * target.
 */
export async function resolveUnlinked(folder: string, inner: string): Promise<string | null> {
  const target = resolveInside(folder, inner)
  return target && !(await findLinkOnWay(folder, target)) ? target : null
}

/** Returns the outermost link among the folders between the two. A folder that can't be examined counts as a link. */
export async function findLinkOnWay(folder: string, target: string): Promise<string | null> {
  let onWay = path.resolve(folder)
  for (const name of path.relative(onWay, path.dirname(target)).split(path.sep)) {
    if (name === '') return null
    onWay = path.join(onWay, name)
    try {
      if ((await lstat(onWay)).isSymbolicLink()) return onWay
    } catch (thrown) {
      return IS_ABSENT.has((thrown as NodeJS.ErrnoException).code) ? null : onWay
    }
  }
  return null
}

const IS_ABSENT: ReadonlySet<string | undefined> = new Set(['ENOENT', 'ENOTDIR'])

/** Two paths with the same key name the same file, because Windows and macOS ignore upper and lower case. */
export const pathKey = (absolutePath: string, platform: NodePlatform): string =>
  platform === 'win32' || platform === 'darwin' ? absolutePath.normalize('NFC').toLowerCase() : absolutePath

/** Builds uploaded from Windows may name their program with backslashes. Only use this for such program paths. */
export const withOwnSeparators = (inner: string, platform: NodePlatform): string =>
  platform === 'win32' ? inner : inner.replaceAll('\\', '/')
