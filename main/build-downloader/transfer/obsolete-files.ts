import path from 'node:path'

import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { PatchErrorRemoveObsolete } from '../../../shared/installers/install-errors.ts'
import type { Progress } from '../../../shared/installers/progress.ts'
import { deleteFileUpToBasePath } from './bounded-files.ts'
import { isInside, pathKey } from '../../files/inside.ts'
import type { InstallController } from './install-controller.ts'

/** Files of earlier builds go; folders, files of this build and everything outside its folder stay. */
export async function removeObsoleteFiles(
  controller: InstallController,
  progress: Progress,
  appDirectory: string,
): Promise<Result<ReturnType<typeof PatchErrorRemoveObsolete.make>, null>> {
  const { platform } = controller.params
  const entries = Object.entries(progress.obsoleteFiles).filter(([, { removed }]) => !removed)
  if (entries.length === 0) return right(null)
  const keyOf = (filePath: string) => pathKey(path.resolve(appDirectory, filePath), platform)
  const kept = new Set(Object.keys(progress.files).map(keyOf))
  try {
    for (const [filePath, entry] of entries) {
      if (!controller.isActive()) break
      const file = path.resolve(appDirectory, filePath)
      if (isInside(appDirectory, file) && !kept.has(keyOf(filePath))) {
        await deleteFileUpToBasePath(file, appDirectory)
      }
      entry.removed = true
    }
    return right(null)
  } catch (thrown) {
    return left(PatchErrorRemoveObsolete.make(thrown))
  }
}
