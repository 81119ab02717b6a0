/** The temporary files beside a build's files: staged blocks, and the copies in which they are put together. */
import { rm } from 'node:fs/promises'

import { sleep, systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { Retry, withRetry } from '../../../shared/core/retry.ts'
import { FileAccessErrorHelper } from '../../../shared/installers/file-access-error.ts'
import type { FileAccessErrorRecord } from '../../../shared/installers/file-access-error.ts'
import { ReconstructionDeleteError } from '../../../shared/installers/install-errors.ts'
import type {
  ProgressBlockLazyReconstr,
  ProgressFileLazyReconstr,
} from '../../../shared/installers/progress.ts'
import { deleteFileInside, ensureFileForInstall, mustResolveInside } from './bounded-files.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import type { Patch } from './patches.ts'

export const LAST_ATTEMPT = 3
export const PAUSE_AFTER_FAILURE_MS = 500
/**
 * After this many failures in a row, which take about a minute, the install stops. The member can then resume it like
 * a paused one.
 */
export const MOST_FAILURES = 120

const HELD: ReadonlySet<unknown> = new Set(['EBUSY', 'ETXTBSY'])

/**
 * True if another program holds the file, such as a running game. This may take hours, and the install continues by
 * itself afterwards.
 */
export const isHeldByProgram = (failure: unknown): boolean =>
  HELD.has((failure as { code?: unknown } | null)?.code)

type FileRequest = Pick<Patch, 'filePath' | 'progressFile'>

export const getProgressBlockTempFilePath = (
  appDirectory: string,
  { progressBlock }: Pick<Patch, 'progressBlock'>,
) => ({
  name: progressBlock.tempFileName,
  path: mustResolveInside(appDirectory, progressBlock.tempFileName),
})

/** The copy in which the new version of a file is put together while the old version is still needed. */
export const defaultTempFileName = (filePath: string): string => `${filePath}-.bak`

export function getOrCreateProgressFileTempFilePath(
  appDirectory: string,
  { filePath, progressFile }: FileRequest,
) {
  const name = progressFile.tempFileName || defaultTempFileName(filePath)
  progressFile.tempFileName = name
  return { name, path: mustResolveInside(appDirectory, name) }
}

async function tryEnsureFile(
  file: string,
  appDirectory: string,
): Promise<Result<FileAccessErrorRecord, { isNew: boolean }>> {
  try {
    return right({ isNew: await ensureFileForInstall(file, appDirectory) })
  } catch (thrown) {
    return left(FileAccessErrorHelper.fromUnknownError(thrown))
  }
}

export async function ensureProgressBlockTempFile(
  appDirectory: string,
  patch: Pick<Patch, 'progressBlock'>,
): Promise<Result<FileAccessErrorRecord, { path: string; isNew: boolean }>> {
  const { path } = getProgressBlockTempFilePath(appDirectory, patch)
  const ensured = await tryEnsureFile(path, appDirectory)
  return isLeft(ensured) ? ensured : right({ path, ...ensured.right })
}

export async function ensureProgressFileTempFile(
  install: InstallProgressController,
  appDirectory: string,
  file: FileRequest,
): Promise<Result<FileAccessErrorRecord, { path: string }>> {
  const { name, path } = getOrCreateProgressFileTempFilePath(appDirectory, file)
  const ensured = await tryEnsureFile(path, appDirectory)
  if (isLeft(ensured)) return ensured
  if (ensured.right.isNew) install.emit('tempFileRegistered', { filePath: name })
  return right({ path })
}

/** Retries, because antivirus programs may hold a new file for a while. */
export async function deleteProgressBlockTempFileWithRetry(
  appDirectory: string,
  { progressBlock }: { blockUuid: string; progressBlock: ProgressBlockLazyReconstr },
  { clock = systemClock, signal }: { clock?: Clock; signal?: AbortSignal } = {},
): Promise<Result<ReturnType<typeof ReconstructionDeleteError.make>, null>> {
  const file = mustResolveInside(appDirectory, progressBlock.tempFileName)
  return withRetry(
    async (attempt) => {
      try {
        await rm(file, { force: true })
        return right(null)
      } catch (thrown) {
        if (attempt >= LAST_ATTEMPT || signal?.aborted) {
          return left(ReconstructionDeleteError.make(FileAccessErrorHelper.fromUnknownError(thrown)))
        }
        await sleep(PAUSE_AFTER_FAILURE_MS, clock, signal)
        throw Retry
      }
    },
    { clock, ...(signal && { signal }) },
  )
}

/** All temporary files that the record lists for a file. */
export function listStagedNames(
  filePath: string,
  { tempFileName, blocks }: ProgressFileLazyReconstr,
): string[] {
  const names = new Set(Object.values(blocks).map((block) => block.tempFileName))
  if (tempFileName) names.add(tempFileName)
  names.delete(filePath)
  return [...names]
}

/** Removes what an unfinished install has left beside a file. */
export async function removeStagedFiles(
  appDirectory: string,
  filePath: string,
  progressFile: ProgressFileLazyReconstr,
): Promise<void> {
  for (const name of listStagedNames(filePath, progressFile)) {
    await deleteFileInside(appDirectory, mustResolveInside(appDirectory, name))
  }
}
