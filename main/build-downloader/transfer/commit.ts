/** Brings a finished file to its final path and length. */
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
  /** Null for a file that was written in place: a copy with its copy's name is none of ours. */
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

/** Null when bytes are missing, as after an antivirus program has taken the file away: no step brings them back. */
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

  /** The member may have put something else there meanwhile. */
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

/** Whoever closes the program that holds a file should not have to wait as long again as it was held. */
const LONGEST_PAUSE_MS = 8000

/** Another program may hold the file for as long as it likes, so a step is repeated until the install stops. */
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
        // The one failure that a member can end, by closing the game; it does not stop the install.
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
