/** Commits a build's files one by one in the record's order, each after its checksum was found right. */
import { sleep } from '../../../shared/core/clock.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { DataSourceV2, DataSourceV2File } from '../../../shared/installers/data-source.ts'
import { CommitErrorUnknown, tryRightCatchUnknown } from '../../../shared/installers/install-errors.ts'
import type { ProgressLazyReconstr } from '../../../shared/installers/progress.ts'
import { tryLstat } from './bounded-files.ts'
import { makeChainPool } from './chain-pool.ts'
import { commitProgressFileTempFile, resolveFilePaths } from './commit.ts'
import { checkFile } from './file-checks.ts'
import type { FileCheck } from './file-checks.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import { isInPlace, isStagedFile, sourceFilesByPath } from './patches.ts'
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
  /** An earlier run has noted bytes of it, which may have been lost with the machine's power. */
  hasOldClaims: boolean
}

interface CommitterOptions {
  install: InstallProgressController
  progress: ProgressLazyReconstr
  dataSource: DataSourceV2
  isResumed: boolean
  /** Puts a written block back among those to be transferred. */
  bringAgain(patch: Patch): void
  onEnd(): void
}

export function makeFileCommitter(options: CommitterOptions) {
  const { install, progress, bringAgain, onEnd } = options
  const { appDirectory, controller, digests } = install
  const { clock, checksums } = controller.params
  const { signal } = controller
  const files = listFiles(options)
  const checks = new Map<string, Promise<FileCheck>>()
  /** By path, once the first block of a run has come. */
  const unwrittenBlocks = new Map<string, number>()
  let next = 0

  async function check({
    filePath,
    progressFile,
    sourceFile,
  }: Omit<File, 'hasOldClaims'>): Promise<FileCheck> {
    if (sourceFile.filesize === 0) return 'right'
    const { final, copy } = resolveFilePaths(appDirectory, { filePath, progressFile })
    const file = copy && (await tryLstat(copy)) ? copy : final
    const digest = digests.get(filePath)
    const outcome = await checkFile({ file, sourceFile, digest, checksums, signal })
    digests.delete(filePath)
    if (outcome === 'right') progressFile.isVerified = true
    return outcome
  }

  function startCheck(file: Omit<File, 'hasOldClaims'>): Promise<FileCheck> {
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

  async function fetchAgain(file: File): Promise<void> {
    const { filePath, progressFile, sourceFile } = file
    controller.logger.log(['commitWarning', `fetching again: ${filePath}`])
    await planWholeRefetch(appDirectory, filePath, progressFile)
    file.hasOldClaims = false
    unwrittenBlocks.delete(filePath)
    for (const sourceBlock of sourceFile.blocks) {
      const blockUuid = sourceBlock.uuid
      const progressBlock = progressFile.blocks[blockUuid]!
      bringAgain({ blockUuid, sourceBlock, sourceFile, progressBlock, progressFile, filePath })
    }
  }

  /** Fetches once more what an earlier run has noted. Otherwise the member can repair the build. */
  async function refuse(file: File): Promise<void> {
    if (file.hasOldClaims) return fetchAgain(file)
    controller.logger.log(['commitWarning', `wrong content: ${file.filePath}`])
    progress.status = 'broken'
    install.emit('error', CommitErrorUnknown.make(null))
  }

  /** Tells whether the next file may follow. */
  async function commitNext(): Promise<Result<ErrorRecord, boolean>> {
    while (files[next]?.progressFile.committed) next += 1
    const file = files[next]
    if (!file) return right(false)
    const { filePath, progressFile } = file
    for (const ahead of files.slice(next, next + CHECKED_AHEAD)) {
      if (!ahead.progressFile.isVerified) void startCheck(ahead)
    }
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
    isAllWorkDone(): boolean {
      while (files[next]?.progressFile.committed) next += 1
      return next >= files.length
    },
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

function listFiles({ progress, dataSource, isResumed }: CommitterOptions): File[] {
  const sourceFiles = sourceFilesByPath(dataSource)
  for (const [filePath, file] of Object.entries<CheckedFile>(progress.files)) {
    // Whether its temporary copy is still there is not known.
    if (isResumed && isStagedFile(filePath, file)) file.isVerified = false
    // Old records may lack it, and a file is cut to this size in the end.
    file.size ??= sourceFiles.get(filePath)?.filesize
  }
  return Object.entries(progress.files)
    .filter(([, { committed }]) => !committed)
    .map(([filePath, progressFile]) => ({
      filePath,
      progressFile,
      sourceFile: sourceFiles.get(filePath)!,
      hasOldClaims:
        isResumed && Object.values(progressFile.blocks).some(({ writtenBytes }) => !!writtenBytes),
    }))
}
