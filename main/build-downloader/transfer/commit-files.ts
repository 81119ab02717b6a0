/** Commits a build's files one by one in the record's order, each after its checksum was found right. */
import { sleep } from '../../../shared/core/clock.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { DataSourceV2File } from '../../../shared/installers/data-source.ts'
import { CommitErrorUnknown, tryRightCatchUnknown } from '../../../shared/installers/install-errors.ts'
import type { ProgressLazyReconstr } from '../../../shared/installers/progress.ts'
import { beginTurn } from '../../processes/turns.ts'
import { lookInside } from './bounded-files.ts'
import { makeChainPool } from './chain-pool.ts'
import { commitProgressFileTempFile, resolveFilePaths } from './commit.ts'
import { checkFile } from './file-checks.ts'
import type { FileCheck } from './file-checks.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import { isInPlace, isStagedFile } from './patches.ts'
import type { Patch } from './patches.ts'
import { planWholeRefetch } from './refetch.ts'
import type { CheckedFile } from './refetch.ts'
import { PAUSE_AFTER_FAILURE_MS } from './staged-files.ts'

/** So many files are read at once while the commits themselves go one by one. */
const CHECKED_AHEAD = 32

interface File {
  filePath: string
  progressFile: CheckedFile
  sourceFile: DataSourceV2File
}

type SourceFiles = ReadonlyMap<string, DataSourceV2File>

interface CommitterOptions {
  install: InstallProgressController
  progress: ProgressLazyReconstr
  paths: readonly string[]
  sourceFiles: SourceFiles
  /** Paths of files of which an earlier run has noted bytes. They may have been lost with the machine's power. */
  oldClaims: Set<string>
  /** Puts a written block back among those to be transferred. */
  bringAgain(patch: Patch): void
  onEnd(): void
}

export function makeFileCommitter({
  install,
  progress,
  paths,
  sourceFiles,
  oldClaims,
  bringAgain,
  onEnd,
}: CommitterOptions) {
  const { appDirectory, controller, digests } = install
  const { clock, checksums } = controller.params
  const { signal } = controller
  const checks = new Map<string, Promise<FileCheck>>()
  /** By path, once the first block of a run has come. */
  const unwrittenBlocks = new Map<string, number>()
  let next = 0
  /** The checks of all files before it have been started. */
  let checkedAhead = 0

  function fileAt(at: number): File | null {
    const filePath = paths[at]
    if (filePath === undefined) return null
    return { filePath, progressFile: progress.files[filePath]!, sourceFile: sourceFiles.get(filePath)! }
  }

  /** The first file that is not committed. */
  function findNext(): File | null {
    while (next < paths.length && progress.files[paths[next]!]!.committed) next += 1
    return fileAt(next)
  }

  function checkAhead(): void {
    checkedAhead = Math.max(checkedAhead, next)
    for (; checkedAhead < Math.min(next + CHECKED_AHEAD, paths.length); checkedAhead++) {
      const file = fileAt(checkedAhead)!
      if (!file.progressFile.committed && !file.progressFile.isVerified) void startCheck(file)
    }
  }

  async function check({ filePath, progressFile, sourceFile }: File): Promise<FileCheck> {
    if (sourceFile.filesize === 0) return 'right'
    const { final, copy } = resolveFilePaths(appDirectory, { filePath, progressFile })
    const file = copy && (await lookInside(appDirectory, copy)) ? copy : final
    const digest = digests.get(filePath)
    const outcome = await checkFile({ file, sourceFile, digest, checksums, signal })
    digests.delete(filePath)
    if (outcome === 'right') progressFile.isVerified = true
    return outcome
  }

  function startCheck(file: File): Promise<FileCheck> {
    const running = checks.get(file.filePath)
    if (running) return running
    const checking = check(file)
      .catch((): FileCheck => ({ unreadable: 'UNKNOWN' }))
      .then((outcome) => {
        // From now on the record itself says so.
        if (outcome === 'right') checks.delete(file.filePath)
        return outcome
      })
    checks.set(file.filePath, checking)
    return checking
  }

  async function fetchAgain({ filePath, progressFile, sourceFile }: File): Promise<void> {
    controller.logger.log(['commitWarning', `fetching again: ${filePath}`])
    await planWholeRefetch(appDirectory, filePath, progressFile)
    oldClaims.delete(filePath)
    unwrittenBlocks.delete(filePath)
    for (const sourceBlock of sourceFile.blocks) {
      const blockUuid = sourceBlock.uuid
      const progressBlock = progressFile.blocks[blockUuid]!
      bringAgain({ blockUuid, sourceBlock, sourceFile, progressBlock, progressFile, filePath })
    }
  }

  /** Fetches once more what an earlier run has noted. Otherwise the member can repair the build. */
  async function refuse(file: File): Promise<void> {
    if (oldClaims.has(file.filePath)) return fetchAgain(file)
    controller.logger.log(['commitWarning', `wrong content: ${file.filePath}`])
    progress.status = 'broken'
    install.emit('error', CommitErrorUnknown.make(null))
  }

  /** Tells whether the next file may follow. */
  async function commitNext(): Promise<Result<ErrorRecord, boolean>> {
    const file = findNext()
    if (!file) return right(false)
    const { filePath, progressFile } = file
    checkAhead()
    const outcome = progressFile.isVerified ? 'right' : await startCheck(file)
    checks.delete(filePath)
    if (!install.isActive()) return right(false)
    if (outcome === 'wrong') {
      await refuse(file)
      return right(false)
    }
    if (outcome !== 'right') {
      controller.logger.log(['commitWarning', `unreadable: ${filePath} ${outcome.unreadable}`])
      await sleep(PAUSE_AFTER_FAILURE_MS, clock, signal)
      return right(true)
    }
    const committed = await commitProgressFileTempFile(install, file, appDirectory)
    if (isLeft(committed)) {
      if (committed.left.load.sign !== CommitErrorUnknown.signature) return committed
      await refuse(file)
      return right(false)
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
    isAllWorkDone: () => findNext() === null,
    /** A file that is complete in its place is checked while others are still being transferred. */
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

/** Readies a record for its committer. Gives the files of which it has noted bytes. */
export async function readOldClaims(
  { files }: ProgressLazyReconstr,
  sourceFiles: SourceFiles,
): Promise<Set<string>> {
  const claimed = new Set<string>()
  const turn = beginTurn()
  for (const filePath of Object.keys(files)) {
    if (turn.isOver()) await turn.next()
    const file: CheckedFile = files[filePath]!
    // Whether its temporary copy is still there is not known.
    if (isStagedFile(filePath, file)) file.isVerified = false
    // Old records may lack it, and a file is cut to this size in the end.
    file.size ??= sourceFiles.get(filePath)?.filesize
    if (!file.committed && Object.values(file.blocks).some(({ writtenBytes }) => !!writtenBytes)) {
      claimed.add(filePath)
    }
  }
  return claimed
}
