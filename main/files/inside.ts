/**
 * The guard of every folder that the hub fills. Paths from manifests, stored records and requests are data from
 * outside; none of them may lead out of the folder that they belong to.
 *
 * - Before something is deleted, moved or written: `const file = await resolveUnlinked(folder, inner)`. It looks at
 *   every folder on the way as well, because members link folders of a build to places with files of their own.
 * - To read, start or merely name something: `resolveInside(folder, inner)`, which compares the paths alone.
 *
 * Both answer null for what the hub must leave alone. The folder itself may be a link, and is never its own inside.
 */
import { lstat } from 'node:fs/promises'
import path from 'node:path'

import type { NodePlatform } from '../../shared/frame/platforms.ts'

/** True for what lies below the folder, not for the folder itself. `rules` are those of another system, if need be. */
export function isInside(folder: string, target: string, rules: path.PlatformPath = path): boolean {
  const way = rules.relative(folder, target)
  return way !== '' && way !== '..' && !way.startsWith(`..${rules.sep}`) && !rules.isAbsolute(way)
}

/** The absolute path, or null when it leaves the folder. */
export function resolveInside(folder: string, inner: string): string | null {
  if (inner.includes('\0')) return null
  const target = path.resolve(folder, inner)
  return isInside(folder, target) ? target : null
}

/**
 * The absolute path, or null when it leaves the folder, be it through a link. Nothing has to exist there yet. What
 * the path itself names may be a link: `rm` and `rename` take that link and not what it leads to.
 */
export async function resolveUnlinked(folder: string, inner: string): Promise<string | null> {
  const target = resolveInside(folder, inner)
  return target && !(await findLinkOnWay(folder, target)) ? target : null
}

/** The outermost folder between the two that is a link. One that cannot be looked at counts as such. */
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

/** Two paths with the same key name the same file: Windows and macOS ignore the case of letters. */
export const pathKey = (absolutePath: string, platform: NodePlatform): string =>
  platform === 'win32' || platform === 'darwin' ? absolutePath.normalize('NFC').toLowerCase() : absolutePath

/** Builds that were uploaded from Windows may name their program with its separators. Nothing else uses them. */
export const withOwnSeparators = (inner: string, platform: NodePlatform): string =>
  platform === 'win32' ? inner : inner.replaceAll('\\', '/')
