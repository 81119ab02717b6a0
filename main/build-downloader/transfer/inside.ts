/** Paths from manifests and stored records are data from outside: none of them may lead out of the build's folder. */
import path from 'node:path'

import type { NodePlatform } from '../../../shared/frame/platforms.ts'

/** True for what lies below the folder, not for the folder itself. */
export function isInside(folder: string, target: string): boolean {
  const way = path.relative(folder, target)
  return way !== '' && way !== '..' && !way.startsWith(`..${path.sep}`) && !path.isAbsolute(way)
}

/** The absolute path, or null when it leaves the folder. */
export function resolveInside(folder: string, relative: string): string | null {
  if (relative.includes('\0')) return null
  const target = path.resolve(folder, relative)
  return isInside(folder, target) ? target : null
}

/** For paths of a record that was checked when its install began. */
export function mustResolveInside(folder: string, relative: string): string {
  const target = resolveInside(folder, relative)
  if (!target) throw new Error(`The path ${JSON.stringify(relative)} leaves the folder of the build`)
  return target
}

/** Two paths with the same key name the same file: Windows and macOS ignore the case of letters. */
export const pathKey = (absolutePath: string, platform: NodePlatform): string =>
  platform === 'win32' || platform === 'darwin' ? absolutePath.normalize('NFC').toLowerCase() : absolutePath
