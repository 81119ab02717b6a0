/** Commits a build's files one by one, in the order of the record and only if their checksums are right. */
import { sleep } from '../../../shared/core/clock.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { DataSourceV2File } from '../../../shared/installers/data-source.ts'
import { FileAccessErrorHelper } from '../../../shared/installers/file-access-error.ts'
import {
  CommitErrorUnknown,
  PatchErrorFileWrite,
  tryRightCatchUnknown,
} from '../../../shared/installers/install-errors.ts'
import type { ProgressLazyReconstr } from '../../../shared/installers/progress.ts'
import { makeChainPool } from './chain-pool.ts'
import { makeWritable, tryLstat } from './bounded-files.ts'
import { commitProgressFileTempFile, resolveFilePaths } from './commit.ts'
import { makeFinishedFiles } from './finished-files.ts'
import type { FinishedFile } from './finished-files.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import type { Patch } from './patches.ts'
import { planWholeRefetch } from './refetch.ts'
import { isHeldByProgram, LAST_ATTEMPT, MOST_FAILURES, PAUSE_AFTER_FAILURE_MS } from './staged-files.ts'

/** How many files are checked in advance. The commits themselves happen one by one. */
const CHECKED_AHEAD = 32

interface BuildFiles {
  progress: ProgressLazyReconstr
  paths: readonly string[]
  sourceFiles: ReadonlyMap<string, DataSourceV2File>
}

interface CommitterOptions extends BuildFiles {
  install: InstallProgressController
  earlierClaims: Set<string>
  /** Queues a written block for transfer again. */
  bringAgain(patch: Patch): void
  onEnd(): void
}

export function makeFileCommitter(options: CommitterOptions) {
  const { install, onEnd } = options
  const { clock } = install.controller.params
  const { logger, signal } = install.controller
  const queue = makeCommitQueue(options)
  const finished = makeFinishedFiles(install, options)
  const refuse = makeRefusal(options, finished.forget)

  /**
   * Failed attempts in a row to read a file. An antivirus program may lock one, and without an error message the
   * install would just seem to hang.
   */
  let failedReadings = 0

  /** Returns true if the next file may follow. */
  async function commitNext(): Promise<Result<ErrorRecord, boolean>> {
    const file = queue.first()
    if (!file) return right(false)
    queue.lookAhead(finished.checkAhead)
    const outcome = await finished.check(file)
    if (!install.isActive()) return right(false)
    if (outcome.is === 'wrong') return refuse(file)
    if (outcome.is === 'unreadable') {
      logger.log(['commitWarning', `unreadable: ${file.filePath} ${outcome.code}`])
      const { final } = resolveFilePaths(install.appDirectory, file)
      await makeWritable(final, await tryLstat(final).catch(() => null))
      failedReadings += 1
      if (failedReadings === LAST_ATTEMPT) {
        install.emit('error', PatchErrorFileWrite.make(FileAccessErrorHelper.fromUnknownError(outcome)))
      }
      if (failedReadings >= MOST_FAILURES && !isHeldByProgram(outcome)) install.controller.stop()
      await sleep(PAUSE_AFTER_FAILURE_MS, clock, signal)
      return right(true)
    }
    failedReadings = 0
    return commit(file)
  }

  async function commit(file: FinishedFile): Promise<Result<ErrorRecord, boolean>> {
    const { filePath, progressFile } = file
    const committed = await commitProgressFileTempFile(install, file, install.appDirectory)
    if (isLeft(committed)) {
      return committed.left.load.sign === CommitErrorUnknown.signature ? refuse(file) : committed
    }
    progressFile.committed = true
    progressFile.tempFileName = null
    install.emit('fileWritten', { filePath })
    return right(true)
  }

  const pool = makeChainPool({
    limit: 1,
    isActive: () => install.isActive(),
    onEnd,
    async job() {
      const outcome = await tryRightCatchUnknown(commitNext)
      if (isLeft(outcome)) install.emit('error', outcome.left)
      return !isLeft(outcome) && outcome.right
    },
  })

  return {
    start: pool.start,
    isIdle: pool.isIdle,
    isAllWorkDone: () => queue.first() === null,
    blockWritten: finished.blockWritten,
  }
}

/** The files that are not committed yet, in the record's order. */
function makeCommitQueue({ progress, paths, sourceFiles }: BuildFiles) {
  let next = 0
  /** Files before this index were already passed to `show`. */
  let ahead = 0

  function fileAt(at: number): FinishedFile | null {
    const filePath = paths[at]
    if (filePath === undefined) return null
    return { filePath, progressFile: progress.files[filePath]!, sourceFile: sourceFiles.get(filePath)! }
  }

  return {
    first(): FinishedFile | null {
      while (next < paths.length && progress.files[paths[next]!]!.committed) next += 1
      return fileAt(next)
    },
    /** Calls `show` for the next files, but only once for each. */
    lookAhead(show: (file: FinishedFile) => void): void {
      ahead = Math.max(ahead, next)
      for (; ahead < Math.min(next + CHECKED_AHEAD, paths.length); ahead++) {
        const file = fileAt(ahead)!
        if (!file.progressFile.committed) show(file)
      }
    },
  }
}

/**
 * Downloads a wrong file again as a whole, but only once: its bytes may have been lost since an earlier run, or what
 * was found on disk may have been something else. If it is still wrong, the build is broken and the member can repair
 * it.
 */
function makeRefusal(
  { install, progress, bringAgain }: CommitterOptions,
  forget: (filePath: string) => void,
): (file: FinishedFile) => Promise<Result<ErrorRecord, false>> {
  const { controller, fetchedAgain } = install
  const { logger } = controller

  return async ({ filePath, progressFile, sourceFile }) => {
    if (fetchedAgain.has(filePath)) {
      logger.log(['commitWarning', `wrong content: ${filePath}`])
      progress.status = 'broken'
      return left(CommitErrorUnknown.make(null))
    }
    logger.log(['commitWarning', `fetching again: ${filePath}`])
    fetchedAgain.add(filePath)
    await planWholeRefetch(install.appDirectory, filePath, progressFile)
    forget(filePath)
    for (const sourceBlock of sourceFile.blocks) {
      const blockUuid = sourceBlock.uuid
      const progressBlock = progressFile.blocks[blockUuid]!
      bringAgain({ blockUuid, sourceBlock, sourceFile, progressBlock, progressFile, filePath })
    }
    return right(false)
  }
}
