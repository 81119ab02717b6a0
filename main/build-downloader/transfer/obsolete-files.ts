import path from 'node:path'

import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { PatchErrorRemoveObsolete } from '../../../shared/installers/install-errors.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import { deleteFileUpToBasePath } from './bounded-files.ts'
import { isInside, pathKey } from '../../files/inside.ts'
import type { InstallController } from './install-controller.ts'

/**
 * Removes the files of earlier builds, and folders that become empty. Skips entries that are folders, files of this
 * build, or outside its folder.
 */
export async function removeObsoleteFiles(
  controller: InstallController,
  progress: ProgressRecord,
  appDirectory: string,
): Promise<Result<ReturnType<typeof PatchErrorRemoveObsolete.make>, null>> {
  const { platform } = controller.params
  const entries = Object.entries(progress.obsoleteFiles).filter(([, { removed }]) => !removed)
  if (entries.length === 0) return right(null)
  const keyOf = (filePath: string) => pathKey(path.resolve(appDirectory, filePath), platform)
  const kept = new Set(Object.keys(progress.files).map(keyOf))
  let failure: ReturnType<typeof PatchErrorRemoveObsolete.make> | null = null
  for (const [filePath, entry] of entries) {
    if (!controller.isActive()) break
    const file = path.resolve(appDirectory, filePath)
    try {
      if (isInside(appDirectory, file) && !kept.has(keyOf(filePath))) {
        await deleteFileUpToBasePath(file, appDirectory)
      }
      entry.removed = true
    } catch (thrown) {
      // A file that is in use must not prevent the removal of the others.
      failure ??= PatchErrorRemoveObsolete.make(thrown)
    }
  }
  return failure ? left(failure) : right(null)
}

/** True if the build has a file where an obsolete file is still in a folder of that name, or the other way round. */
export function isObsoleteFileInTheWay(
  { files, obsoleteFiles }: Pick<ProgressRecord, 'files' | 'obsoleteFiles'>,
  appDirectory: string,
): boolean {
  const staying = Object.keys(obsoleteFiles)
    .filter((filePath) => !obsoleteFiles[filePath]!.removed)
    .map((filePath) => path.resolve(appDirectory, filePath))
  const coming = Object.keys(files).map((filePath) => path.resolve(appDirectory, filePath))
  return isBelowOneOf(staying, coming) || isBelowOneOf(coming, staying)
}

function isBelowOneOf(places: readonly string[], files: readonly string[]): boolean {
  const taken = new Set(files)
  const isBelow = (place: string): boolean => {
    const folder = path.dirname(place)
    return folder !== place && (taken.has(folder) || isBelow(folder))
  }
  return places.some(isBelow)
}
