/** Checks the finished files of a build while others are still being transferred. */
import type { DataSourceV2File } from '../../../shared/installers/data-source.ts'
import type { ProgressFileLazyReconstr, ProgressLazyReconstr } from '../../../shared/installers/progress.ts'
import { beginTurn } from '../../../shared/core/turns.ts'
import { lookInside } from './bounded-files.ts'
import { lastChangeOf } from './checksums.ts'
import { resolveFilePaths } from './commit.ts'
import { checkFile } from './file-checks.ts'
import type { FileCheck } from './file-checks.ts'
import { makeFollowedFiles } from './followed-files.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import { isInPlace } from './patches.ts'
import type { Patch } from './patches.ts'

export interface FinishedFile {
  filePath: string
  progressFile: ProgressFileLazyReconstr
  sourceFile: DataSourceV2File
}

interface FinishedFilesOptions {
  progress: ProgressLazyReconstr
  sourceFiles: ReadonlyMap<string, DataSourceV2File>
  /**
   * Paths of files for which an earlier run has recorded bytes. Since then, these bytes may have been lost in a power
   * failure, changed by another program, or moved away by the member.
   */
  earlierClaims: Set<string>
}

export function makeFinishedFiles(
  install: InstallProgressController,
  { earlierClaims, progress, sourceFiles }: FinishedFilesOptions,
) {
  const { appDirectory, controller, digests } = install
  const { checksums } = controller.params
  const checks = new Map<string, Promise<FileCheck>>()
  const followed = makeFollowedFiles(install, progress, sourceFiles)
  install.subscribe('blockWritten', ({ filePath }) => followed.advance(filePath))
  /** Number of missing blocks by path. Counted when the first block of a file arrives in this run. */
  const unwrittenBlocks = new Map<string, number>()

  async function check({ filePath, progressFile, sourceFile }: FinishedFile): Promise<FileCheck> {
    if (sourceFile.filesize === 0) return { is: 'right', changedMs: 0 }
    const { final, copy } = resolveFilePaths(appDirectory, { filePath, progressFile })
    const file = copy && (await lookInside(appDirectory, copy)) ? copy : final
    if (earlierClaims.has(filePath)) {
      const found = await lookInside(appDirectory, file)
      if (!found?.isFile()) return { is: 'wrong' }
      const changedMs = lastChangeOf(found)
      if (progressFile.rightSinceMs === changedMs) return { is: 'right', changedMs }
    }
    const digest = digests.get(filePath)
    digests.delete(filePath)
    return checkFile({
      file,
      sourceFile,
      digest,
      followed: await followed.digest(sourceFile),
      checksums,
      signal: controller.signal,
    })
  }

  async function checkAndNote(file: FinishedFile): Promise<FileCheck> {
    const outcome = await check(file).catch((): FileCheck => ({ is: 'unreadable', code: 'UNKNOWN' }))
    if (outcome.is !== 'right') return outcome
    file.progressFile.rightSinceMs = outcome.changedMs
    earlierClaims.delete(file.filePath)
    // From now on the record itself says that the file is right.
    checks.delete(file.filePath)
    return outcome
  }

  const isKnownRight = ({ filePath, progressFile }: FinishedFile): boolean =>
    typeof progressFile.rightSinceMs === 'number' && !earlierClaims.has(filePath)

  function startCheck(file: FinishedFile): Promise<FileCheck> {
    const running = checks.get(file.filePath)
    if (running) return running
    const checking = checkAndNote(file)
    checks.set(file.filePath, checking)
    return checking
  }

  return {
    checkAhead(file: FinishedFile): void {
      if (!isKnownRight(file)) void startCheck(file)
    },
    async check(file: FinishedFile): Promise<{ is: 'right' } | FileCheck> {
      if (isKnownRight(file)) return { is: 'right' }
      const outcome = await startCheck(file)
      checks.delete(file.filePath)
      return outcome
    },
    /** For a file that is downloaded again as a whole. */
    forget(filePath: string): void {
      earlierClaims.delete(filePath)
      unwrittenBlocks.delete(filePath)
    },
    /** If this was the last block of a file that is written in place, the file is checked at once. */
    blockWritten({ filePath, progressFile, progressBlock, sourceFile }: Patch): void {
      if (!isInPlace(filePath, progressBlock)) return
      const before = unwrittenBlocks.get(filePath)
      const left =
        before === undefined
          ? Object.values(progressFile.blocks).filter(({ written }) => !written).length
          : before - 1
      if (left > 0) return void unwrittenBlocks.set(filePath, left)
      unwrittenBlocks.delete(filePath)
      controller.secureURLManager.forget(sourceFile.uuid)
      void startCheck({ filePath, progressFile, sourceFile })
    },
  }
}

/**
 * Prepares a record of an earlier run for use. Returns the paths of uncommitted files for which that run has recorded
 * bytes.
 */
export async function readEarlierClaims(
  { files }: ProgressLazyReconstr,
  sourceFiles: ReadonlyMap<string, DataSourceV2File>,
): Promise<Set<string>> {
  const claims = new Set<string>()
  const turn = beginTurn()
  for (const filePath of Object.keys(files)) {
    if (turn.isOver()) await turn.next()
    const file = files[filePath]!
    // Old records may have no size, but the commit cuts the file to it.
    file.size ??= sourceFiles.get(filePath)?.filesize
    const isClaimed = Object.values(file.blocks).some(({ writtenBytes }) => !!writtenBytes)
    if (!file.committed && isClaimed) claims.add(filePath)
  }
  return claims
}
