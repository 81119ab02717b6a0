/** Copies staged blocks into the temporary copy of their file, one block at a time. */
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { FileAccessErrorHelper } from '../../../shared/installers/file-access-error.ts'
import type { FileAccessErrorRecord } from '../../../shared/installers/file-access-error.ts'
import {
  PatchErrorFileWrite,
  PatchStopInterrupt,
  ReconstructionDestinationFileError,
  ReconstructionSourceFileError,
  ReconstructionStreamCrashError,
} from '../../../shared/installers/install-errors.ts'
import { DataSourceV2ZsyncBlockDiffhelper } from './block-spans.ts'
import { deleteFileInside, lookInside } from './bounded-files.ts'
import { copyRange } from './copy-range.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import type { Patch } from './patches.ts'
import {
  deleteProgressBlockTempFileWithRetry,
  ensureProgressFileTempFile,
  getProgressBlockTempFilePath,
} from './staged-files.ts'

interface ReconstructorEvents {
  workDone: null
  error: ErrorRecord
  /** The block's bytes are not where the record says, and have to be transferred again. */
  lost: Patch
}

function expectedBytes({ sourceBlock, sourceFile }: Patch): number {
  const firstByte = DataSourceV2ZsyncBlockDiffhelper.offsetOf(sourceBlock)
  return Math.min(DataSourceV2ZsyncBlockDiffhelper.totalBytes(sourceBlock), sourceFile.filesize - firstByte)
}

/**
 * A block's temporary file is deleted as soon as its bytes are in the copy. If the hub ends before the record is
 * saved, the record still lists it. So a missing file means that the block has to be transferred again, never that it
 * was empty.
 */
async function isBlockThere(appDirectory: string, file: string, patch: Patch): Promise<boolean> {
  const found = await lookInside(appDirectory, file)
  const expected = expectedBytes(patch)
  if (found?.isFile() && found.size === expected) return true
  if (found && found.size > expected) await deleteFileInside(appDirectory, file)
  return false
}

/**
 * Reports a full drive with the same error as the transfers do: the page recognises it and pauses the download until
 * there is room.
 */
const explainUnwritable = (cause: FileAccessErrorRecord): ErrorRecord =>
  FileAccessErrorHelper.getPosixErrno(cause) === 'ENOSPC'
    ? PatchErrorFileWrite.make(cause)
    : ReconstructionDestinationFileError.make(cause)

/** "lost" if the block's temporary file is missing or has a wrong size. */
export async function initiateStream(
  install: InstallProgressController,
  patch: Patch,
): Promise<Result<ErrorRecord, 'copied' | 'lost'>> {
  const { appDirectory, controller } = install
  const source = getProgressBlockTempFilePath(appDirectory, patch).path
  try {
    if (!(await isBlockThere(appDirectory, source, patch))) return right('lost')
    const destination = await ensureProgressFileTempFile(install, appDirectory, patch)
    if (isLeft(destination)) return left(explainUnwritable(destination.left))
    const copy = await copyRange({
      from: { file: source, offset: 0 },
      to: {
        file: destination.right.path,
        offset: DataSourceV2ZsyncBlockDiffhelper.offsetOf(patch.sourceBlock),
      },
      lengthBytes: expectedBytes(patch),
      signal: controller.signal,
    })
    switch (copy.end) {
      case 'copied':
        return right('copied')
      case 'stopped':
        return left(PatchStopInterrupt.make(null))
      case 'unreadable':
        return left(ReconstructionSourceFileError.make(FileAccessErrorHelper.fromUnknownError(copy.error)))
      case 'unwritable':
        return left(explainUnwritable(FileAccessErrorHelper.fromUnknownError(copy.error)))
    }
  } catch {
    return left(ReconstructionStreamCrashError.make(null))
  }
}

export const FileReconstructor = {
  make(install: InstallProgressController, tasks: readonly Patch[]) {
    const events = new BaseAppEvent<ReconstructorEvents>()
    const { params, signal } = install.controller
    let isWorking = false
    let next = 0

    async function reconstruct(patch: Patch): Promise<() => void> {
      const outcome = await initiateStream(install, patch)
      if (isLeft(outcome)) return () => events.emit('error', outcome.left)
      if (outcome.right === 'lost') return () => events.emit('lost', patch)
      const deleted = await deleteProgressBlockTempFileWithRetry(install.appDirectory, patch, {
        clock: params.clock,
        signal,
      })
      patch.progressBlock.reconstructed = true
      return () => {
        if (isLeft(deleted)) events.emit('error', deleted.left)
        events.emit('workDone', null)
      }
    }

    const skipReconstructed = () => {
      while (tasks[next]?.progressBlock.reconstructed) next += 1
    }

    return {
      events,
      getActiveJobCount: () => (isWorking ? 1 : 0),
      isAllWorkDone(): boolean {
        skipReconstructed()
        return next >= tasks.length
      },
      /** Does nothing if a block is already being worked on. */
      attemptWork(): void {
        skipReconstructed()
        const patch = tasks[next]
        if (isWorking || !patch) return
        isWorking = true
        void reconstruct(patch).then((announce) => {
          // Reset first, because the listeners start the next block immediately.
          isWorking = false
          announce()
        })
      },
    }
  },
}
