import path from 'node:path'

import type { BuildInfoV2File } from '../../../shared/api/build-info/records.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import { pathKey, resolveInside } from '../../files/inside.ts'
import { beginTurn } from '../../../shared/core/turns.ts'

type ListedFile = Pick<BuildInfoV2File, 'path' | 'filesize' | 'checksum' | 'zsyncFile'>

/**
 * Builds for consoles and phones come from other systems, so they may have names that Windows does not allow. Text
 * after a colon would be written to a hidden stream of another file. Of the control characters, those from U+007F on
 * are allowed: they occur in names whose umlauts some tool has garbled.
 */
const NO_NAME_ON_WINDOWS = /[<>:"|?*]|(?![\x7F-\x9F])\p{Cc}/u

/** No disk is that large, and the list of all blocks would not fit into memory. */
const MOST_BYTES = 2 ** 47

/** Returns why the build of a manifest cannot be installed, or null. Call it before anything on disk is changed. */
export async function findManifestFault(
  appDirectory: string,
  files: readonly ListedFile[],
  platform: NodePlatform,
): Promise<string | null> {
  const checksums = new Map<string, string>()
  const folders = new Set<string>()
  const turn = beginTurn()
  let bytes = 0
  for (const file of files) {
    if (turn.isOver()) await turn.next()
    const place = resolveInside(appDirectory, file.path)
    if (!place) return `names a file outside the folder of the build: ${JSON.stringify(file.path)}`
    const fault = findFault(file)
    if (fault) return fault
    bytes += file.filesize
    if (bytes > MOST_BYTES) return 'lists more than any disk holds'
    if (platform === 'win32' && NO_NAME_ON_WINDOWS.test(path.relative(appDirectory, place))) {
      return `names a file that Windows cannot have: ${JSON.stringify(file.path)}`
    }
    const key = pathKey(place, platform)
    if ((checksums.get(key) ?? file.checksum) !== file.checksum) {
      return `gives one file two contents: ${JSON.stringify(file.path)}`
    }
    checksums.set(key, file.checksum)
    for (let folder = path.dirname(key); !folders.has(folder); folder = path.dirname(folder))
      folders.add(folder)
  }
  for (const file of files) {
    if (turn.isOver()) await turn.next()
    if (folders.has(pathKey(path.resolve(appDirectory, file.path), platform))) {
      return `has a file and a folder of one name: ${JSON.stringify(file.path)}`
    }
  }
  return null
}

const isCount = (value: number): boolean => Number.isSafeInteger(value) && value >= 0

function findFault({ path: filePath, filesize, zsyncFile: { blockSize } }: ListedFile): string | null {
  // Records use the paths as keys, and this key would set an object's prototype.
  if (filePath === '__proto__') return 'names a file "__proto__", which the hub cannot keep'
  return isCount(filesize) && isCount(blockSize)
    ? null
    : `gives a file an impossible size: ${JSON.stringify(filePath)}`
}
