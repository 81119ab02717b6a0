import { existsSync } from 'node:fs'
import path from 'node:path'

import { record, text } from '../../../shared/core/codec.ts'
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { renamePatiently } from '../../files/write-file.ts'
import { loadImpl, syncImpl } from '../../files/single-file.ts'
import type { FolderRules } from './folder-rules.ts'
import type { Jobs } from './jobs.ts'
import type { SmartBuildManagerOptions, SmartBuildManagerState } from './state.ts'

export interface SmartBuildRenaming {
  control: { id: string }
  /** The folder's new full path. */
  name: string
}

const LastRenamingCodec = record({ id: text, pathStaging: text }, 'LastRenaming')

/**
 * Written before the folder is renamed, so that the hub finds the build again if it ends before the new path is saved.
 */
const lastRenamingFile = ({ localCacheDir }: SmartBuildManagerOptions) =>
  path.join(localCacheDir.getDownloadManagerDataDir(), 'lastSmartBuildRenaming.json')

/** For the start of the hub. The file is kept: once the new path is saved, it has no effect. */
export async function finishRenaming(options: SmartBuildManagerOptions): Promise<void> {
  const { smartBuildControlBindingMap: bindings } = options
  const { value: noted } = await loadImpl(lastRenamingFile(options), LastRenamingCodec)
  const known = noted && bindings.getById(noted.id)
  if (known && !existsSync(known.pathStaging) && existsSync(noted.pathStaging)) bindings.update(noted)
}

const refuse = (code: string, message: string) => left({ code, message })

export function makeRenameFolder(
  { removals, renamings }: SmartBuildManagerState,
  options: SmartBuildManagerOptions,
  { jobs, folderRules }: { jobs: Jobs; folderRules: FolderRules },
) {
  const { smartBuildControlBindingMap: bindings } = options

  async function move(id: string, from: string, to: string): Promise<Result<unknown, null>> {
    const { error } = await syncImpl(lastRenamingFile(options), { id, pathStaging: to })
    if (error) return left(error)
    try {
      await renamePatiently(from, to)
    } catch (thrown) {
      const { code, message } = thrown as NodeJS.ErrnoException
      // Otherwise, the next start might expect the build in a folder that it has never had.
      await syncImpl(lastRenamingFile(options), { id, pathStaging: from })
      return refuse(code ?? 'UNKNOWN', message)
    }
    bindings.update({ id, pathStaging: to })
    return right(null)
  }

  /** Renames the folder that the hub itself has recorded for the build. */
  return async ({ control: { id }, name }: SmartBuildRenaming): Promise<Result<unknown, null>> => {
    const binding = bindings.getById(id)
    if (!binding) return refuse('ENOENT', 'The build is not known')
    if (!folderRules.mayTake(name, id)) return refuse('EINVAL', 'The build cannot have this folder')
    if (!(await folderRules.ownsFolder(binding.pathStaging, id))) {
      return refuse('EINVAL', 'Other things than the build may lie in its folder')
    }
    // The tool would continue in a new folder with the old name.
    if (jobs.progressMap.isLocked(id) || removals.has(id) || renamings.has(id))
      return refuse('EBUSY', 'The build is being changed')
    const moving = move(id, binding.pathStaging, name).finally(() => renamings.delete(id))
    renamings.set(id, moving)
    return moving
  }
}
