/** Moves a finished file to its final path and gives it its final length. */
import { rename, rm, truncate } from 'node:fs/promises'

import { sleep } from '../../../shared/core/clock.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { defaultBackoff, Retry, withRetry } from '../../../shared/core/retry.ts'
import { FileAccessErrorHelper } from '../../../shared/installers/file-access-error.ts'
import {
  CommitErrorEnsureFile,
  CommitErrorMoveTempFile,
  CommitErrorRemoveFile,
  CommitErrorTruncateFile,
  CommitErrorUnknown,
  PatchStopInterrupt,
} from '../../../shared/installers/install-errors.ts'
import type { ProgressFileLazyReconstr } from '../../../shared/installers/progress.ts'
import { findLinkOnWay } from '../../files/inside.ts'
import { ensureFileForInstall, lookInside, mustResolveInside, tryLstat } from './bounded-files.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import { isStagedFile } from './patches.ts'
import { defaultTempFileName, LAST_ATTEMPT, PAUSE_AFTER_FAILURE_MS } from './staged-files.ts'

export interface FileToCommit {
  filePath: string
  progressFile: ProgressFileLazyReconstr
}

export interface FilePaths {
  final: string
  /**
   * The temporary copy that replaces the old file. Null for a file that was written in place: a file with the copy's
   * name would then belong to the member.
   */
  copy: string | null
}

export const resolveFilePaths = (
  appDirectory: string,
  { filePath, progressFile }: FileToCommit,
): FilePaths => ({
  final: mustResolveInside(appDirectory, filePath),
  copy: isStagedFile(filePath, progressFile)
    ? mustResolveInside(appDirectory, progressFile.tempFileName || defaultTempFileName(filePath))
    : null,
})

type CommitCase =
  | 'do nothing'
  | 'truncateActualFile'
  | 'removeActualFile moveTempToActual truncateActualFile'
  | 'moveTempToActual truncateActualFile'
  | 'ensureActualFile'

/**
 * Null if bytes are missing, for example because an antivirus program has removed the file. No step can restore them,
 * so the file has to be downloaded again.
 */
async function chooseCase(
  appDirectory: string,
  { final, copy }: FilePaths,
  { size = 0, truncatedSync }: ProgressFileLazyReconstr,
): Promise<CommitCase | null> {
  const hasCopy = copy !== null && (await lookInside(appDirectory, copy)) !== null
  const found = await tryLstat(final)
  if (hasCopy) {
    return found
      ? 'removeActualFile moveTempToActual truncateActualFile'
      : 'moveTempToActual truncateActualFile'
  }
  const isFile = found?.isFile() === true
  if (truncatedSync && isFile && found.size === size) return 'do nothing'
  if (!isFile || (await findLinkOnWay(appDirectory, final))) return size === 0 ? 'ensureActualFile' : null
  return found.size < size ? null : 'truncateActualFile'
}

export async function commitProgressFileTempFile(
  install: InstallProgressController,
  file: FileToCommit,
  appDirectory: string,
): Promise<Result<ErrorRecord, null>> {
  const { progressFile } = file
  if (progressFile.committed) return right(null)
  const paths = resolveFilePaths(appDirectory, file)
  const { final, copy } = paths
  const commitCase = await chooseCase(appDirectory, paths, progressFile)
  if (!commitCase) return left(CommitErrorUnknown.make(null))
  install.controller.logger.log(['commitInfo', `${commitCase} - file: ${final}`])

  /** The member may have put something else there in the meantime, which `ensureFileForInstall` renames. */
  async function removeActualFile(): Promise<void> {
    await ensureFileForInstall(final, appDirectory)
    await rm(final, { force: true })
  }
  const steps = {
    removeActualFile: { work: removeActualFile, kind: CommitErrorRemoveFile },
    moveTempToActual: { work: () => rename(copy!, final), kind: CommitErrorMoveTempFile },
    truncateActualFile: {
      work: () => truncate(final, progressFile.size ?? 0),
      kind: CommitErrorTruncateFile,
    },
    ensureActualFile: { work: () => ensureFileForInstall(final, appDirectory), kind: CommitErrorEnsureFile },
  }
  if (commitCase === 'do nothing') return right(null)
  for (const name of commitCase.split(' ') as (keyof typeof steps)[]) {
    const done = await repeatStep(install, paths, steps[name])
    if (isLeft(done)) return done
  }
  return right(null)
}

interface CommitStep {
  work: () => Promise<unknown>
  kind: { make(data: ReturnType<typeof FileAccessErrorHelper.fromUnknownError>): ErrorRecord }
}

/**
 * Limits the growing pauses between attempts, so that the install continues soon after the program that holds a file
 * is closed.
 */
const LONGEST_PAUSE_MS = 8000

/** Another program may hold the file for any length of time, so a step is retried until the install stops. */
function repeatStep(
  install: InstallProgressController,
  { final, copy }: FilePaths,
  { work, kind }: CommitStep,
): Promise<Result<ErrorRecord, null>> {
  const { logger, params, signal } = install.controller
  return withRetry<Result<ErrorRecord, null>>(
    async (attempt) => {
      if (!install.isActive()) return left(PatchStopInterrupt.make(null))
      try {
        await work()
        return right(null)
      } catch (thrown) {
        const failure = kind.make(FileAccessErrorHelper.fromUnknownError(thrown))
        logger.log(['commitWarning', `temp_file:${copy} file: ${final} ${failure.load.sign}`])
        // Reported because the member can solve it by closing the game. It does not stop the install.
        if (kind === CommitErrorRemoveFile && attempt === LAST_ATTEMPT) install.emit('error', failure)
        await sleep(PAUSE_AFTER_FAILURE_MS, params.clock, signal)
        throw Retry
      }
    },
    {
      backoff: (attempt) => Math.min(defaultBackoff(attempt), LONGEST_PAUSE_MS),
      clock: params.clock,
      signal,
    },
  )
}
