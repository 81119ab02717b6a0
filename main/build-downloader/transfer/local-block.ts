import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { FileAccessErrorHelper, getPosixErrnoFromAny } from '../../../shared/installers/file-access-error.ts'
import {
  PatchErrorFileWrite,
  PatchErrorLocalBlockFsAccessDenied,
  PatchErrorLocalBlockUnknown,
  PatchStopInterrupt,
} from '../../../shared/installers/install-errors.ts'
import { copyRange } from './copy-range.ts'
import { mustResolveInside } from './bounded-files.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import type { Patch } from './patches.ts'
import { Written } from './remote-block.ts'
import { RemotePatchStreamInfo } from './remote-plan.ts'

const DENIED: ReadonlySet<string | undefined> = new Set(['ENOSPC', 'EACCES', 'EPERM'])

/**
 * Copies the block from the old file into the block's own temporary file. Null if the bytes are no longer there and
 * have to be downloaded.
 */
export async function fetchLocalBlock(
  install: InstallProgressController,
  patch: Patch,
): Promise<Result<ErrorRecord, Written> | null> {
  const { controller, appDirectory } = install
  const { sourceBlock, progressBlock, filePath, blockUuid } = patch
  if (sourceBlock.remoteSource) return null
  controller.logger.log(['retrieveBlock/Local', blockUuid])
  const plan = await RemotePatchStreamInfo.determine({ patch, appDirectory })
  if (isLeft(plan)) return plan
  const { alreadyWritten, bytesToFetch, filePath: temporaryFile } = plan.right
  if (bytesToFetch <= 0) return right(Written)

  const copy = await copyRange({
    from: {
      file: mustResolveInside(appDirectory, filePath),
      offset: sourceBlock.matchOffset + alreadyWritten,
    },
    to: { file: temporaryFile, offset: alreadyWritten },
    lengthBytes: bytesToFetch,
    signal: controller.signal,
    onStored: (bytes) => {
      progressBlock.writtenBytes = alreadyWritten + bytes
      install.emit('blockWritten', { filePath, uuid: blockUuid })
    },
  })
  if (copy.end === 'copied') return copy.bytes === bytesToFetch ? right(Written) : null
  if (copy.end === 'stopped' || !install.isActive()) return left(PatchStopInterrupt.make(null))
  return copy.end === 'unwritable'
    ? left(PatchErrorFileWrite.make(FileAccessErrorHelper.fromUnknownError(copy.error)))
    : explainUnreadable(copy.error)
}

function explainUnreadable(error: unknown): Result<ErrorRecord, Written> | null {
  const code = getPosixErrnoFromAny(error)
  if (code === 'ENOENT') return null
  return DENIED.has(code)
    ? left(PatchErrorLocalBlockFsAccessDenied.make(FileAccessErrorHelper.fromUnknownError(error)))
    : left(PatchErrorLocalBlockUnknown.make(error))
}
