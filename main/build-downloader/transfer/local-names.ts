import { readdir } from 'node:fs/promises'
import path from 'node:path'

import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import { pathKey } from '../../files/inside.ts'

/**
 * Finds out quickly which paths cannot exist: those whose first folder is missing. In a new folder, these are all
 * paths, which saves looking for perhaps 100,000 files.
 */
export async function readLocalNames(appDirectory: string, platform: NodePlatform) {
  const names = await readdir(appDirectory).catch((): string[] => [])
  const known = new Set(names.map((name) => pathKey(name, platform)))
  return {
    mayExist(filePath: string): boolean {
      if (known.size === 0) return false
      const [first = ''] = path.relative(appDirectory, path.resolve(appDirectory, filePath)).split(path.sep)
      return known.has(pathKey(first, platform))
    },
  }
}
