import type { ErrorRecord } from '../../../shared/core/errors.ts'
import type { Result } from '../../../shared/core/result.ts'
import { tryRightCatchUnknown } from '../../../shared/installers/install-errors.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import { fetchLocalBlock } from './local-block.ts'
import type { Patch } from './patches.ts'
import { fetchRemoteBlock } from './remote-block.ts'
import type { Written } from './remote-block.ts'

/** Writes the bytes of one block to disk. They are copied from the old file if possible, and otherwise downloaded. */
export const installPatch = (
  install: InstallProgressController,
  patch: Patch,
): Promise<Result<ErrorRecord, Written>> => tryRightCatchUnknown(() => retrievePatch(install, patch))

export async function retrievePatch(
  install: InstallProgressController,
  patch: Patch,
): Promise<Result<ErrorRecord, Written>> {
  const { logger } = install.controller
  const name = `${patch.filePath}-${patch.blockUuid}`
  logger.log(['retrieveBlock', name])
  const copied = patch.progressBlock.sourceIsRemote ? null : await fetchLocalBlock(install, patch)
  const outcome = copied ?? (await fetchRemoteBlock(install, patch))
  logger.log(['retrieveBlockEnd', name])
  return outcome
}
