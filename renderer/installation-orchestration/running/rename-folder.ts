import { left } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import {
  downloadManagerProxy,
  smartBuildControlBindingProxy,
  smartBuildManagerProxy,
} from '../../foundation/proxies/proxies.ts'
import { asFolderName, makePath, parentOf } from '../engine/install-folder.ts'
import { folderOf } from '../engine/installers.ts'
import type { BuildBinding } from '../installed/mirrors.ts'

export interface RenameRequest {
  binding: BuildBinding
  renamedFolderText: string
}

/** Only changes the name, never the parent folder. The installers expect the whole new path. */
export async function renameBuildFolder({
  binding: { controlId },
  renamedFolderText,
}: RenameRequest): Promise<Result<unknown, unknown>> {
  const folder = await folderOf(controlId)
  const newName = asFolderName(renamedFolderText.trim())
  if (!folder || !newName || /[\\/]/.test(newName)) return left(null)
  const name = makePath(parentOf(folder), newName)
  const control = await smartBuildControlBindingProxy.getById(controlId)
  return control
    ? smartBuildManagerProxy.renameFolder({ control, name })
    : downloadManagerProxy.renameFolder({ controlId, name })
}
