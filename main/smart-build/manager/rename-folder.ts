import { rename } from 'node:fs/promises'

import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { FolderRules } from './folder-rules.ts'
import type { Jobs } from './jobs.ts'
import type { SmartBuildManagerOptions, SmartBuildState } from './state.ts'

export interface Renaming {
  control: { id: string }
  /** The folder's new full path. */
  name: string
}

const refuse = (code: string, message: string) => left({ code, message })

/** The folder that moves is the one that the hub itself has noted for the build. */
export const makeRenameFolder =
  (
    { removals }: SmartBuildState,
    { smartBuildControlBindingMap: bindings }: SmartBuildManagerOptions,
    { jobs, folderRules }: { jobs: Jobs; folderRules: FolderRules },
  ) =>
  async ({ control: { id }, name }: Renaming): Promise<Result<unknown, null>> => {
    const binding = bindings.getById(id)
    if (!binding) return refuse('ENOENT', 'The build is not known')
    if (!folderRules.mayTake(name, id)) return refuse('EINVAL', 'The build cannot have this folder')
    // The tool would go on in a new folder with the old name.
    if (jobs.progressMap.isLocked(id) || removals.has(id))
      return refuse('EBUSY', 'The build is being changed')
    try {
      await rename(binding.pathStaging, name)
    } catch (thrown) {
      const { code, message } = thrown as NodeJS.ErrnoException
      return left({ code, message })
    }
    bindings.update({ id, pathStaging: name })
    return right(null)
  }
