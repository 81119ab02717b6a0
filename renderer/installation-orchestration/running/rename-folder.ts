import { left } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import {
  downloadManagerProxy,
  SmartBuildControlBindingProxy,
  smartBuildManagerProxy,
} from '../../foundation/proxies/proxies.ts'
import { makePath, parentOf } from '../engine/install-folder.ts'
import { folderOf } from '../engine/installers.ts'
import type { BuildBinding } from '../installed/mirrors.ts'

export interface RenameRequest {
  binding: BuildBinding
  renamedFolderText: string
}

/** The new name must not lead to another place. */
const isFolderName = (text: string): boolean => text.trim() !== '' && !/^\.\.?$|[\\/]/.test(text)

/** The folder stays where it is. The installers take the whole new path. */
export async function renameFolder({
  binding: { controlId },
  renamedFolderText,
}: RenameRequest): Promise<Result<unknown, unknown>> {
  const folder = await folderOf(controlId)
  if (!folder || !isFolderName(renamedFolderText)) return left(null)
  const name = makePath(parentOf(folder), renamedFolderText)
  const control = await SmartBuildControlBindingProxy.getById(controlId)
  return control
    ? smartBuildManagerProxy.renameFolder({ control, name })
    : downloadManagerProxy.renameFolder({ controlId, name })
}
