/**
 * The apply step of an install: transfers all blocks, puts the staged ones together, then commits the files one by
 * one. The progress record is updated with every change, so an install that is interrupted at any moment continues
 * from its record.
 */
import { setImmediate } from 'node:timers/promises'

import { sleep } from '../../../shared/core/clock.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, isRight, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { makeInterruptibleBlock } from '../../../shared/core/tasks.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { DataSourceV2 } from '../../../shared/installers/data-source.ts'
import { FileAccessError } from '../../../shared/installers/file-access-error.ts'
import {
  InstallErrorMissingDataSource,
  PatchErrorFileWrite,
  tryRightCatchUnknown,
} from '../../../shared/installers/install-errors.ts'
import { ProgressObsoleteFileHelper } from '../../../shared/installers/progress-helpers.ts'
import type { ProgressLazyReconstr } from '../../../shared/installers/progress.ts'
import { makeFileCommitter } from './commit-files.ts'
import { readEarlierClaims } from './finished-files.ts'
import { hardSync } from './install-controller.ts'
import type { InstallController } from './install-controller.ts'
import { InstallProgressController } from './install-progress-controller.ts'
import { isObsoleteFileInTheWay, removeObsoleteFiles } from './obsolete-files.ts'
import { queueApplicablePatches } from './patches.ts'
import type { ApplicablePatches } from './patches.ts'
import { FileReconstructor } from './reconstruct.ts'
import { runSecureURLWarmer } from './secure-urls.ts'
import { PAUSE_AFTER_FAILURE_MS } from './staged-files.ts'
import { makeTransfers } from './transfers.ts'

const PASS_MS = 500

export interface ApplyRequest {
  control: Control
  appDirectory: string
  progress: ProgressLazyReconstr
  dataSource: DataSourceV2
  /**
   * The record comes from an earlier run. Bytes that it lists may be missing on disk, for example after a power
   * failure.
   */
  isResumed?: boolean
}

/** Emits failures on the controller. Only a record with the status "installed" means success. */
export async function applyDataSourceV2(controller: InstallController, request: ApplyRequest): Promise<void> {
  const outcome = await tryRightCatchUnknown(() => apply(controller, request))
  if (isLeft(outcome)) controller.emit('error', outcome.left)
}

async function apply(
  controller: InstallController,
  request: ApplyRequest,
): Promise<Result<ErrorRecord, null>> {
  const { progress } = request
  const steps = await planSteps(controller, request)
  // With 100,000 files, making the lists has blocked the event loop long enough: let other work run first.
  await setImmediate()

  await makeWay(controller, request)
  steps.sync()

  while (!steps.areOver()) {
    await steps.startNext()
    if (!steps.areOver()) await steps.pass()
  }
  if (steps.areDone()) progress.status = 'installed'
  return right(null)
}

/**
 * Anything of the previous build that is still in the way would be taken for the member's own files, and be kept under
 * another name. So its obsolete files are removed first.
 */
async function makeWay(
  controller: InstallController,
  { appDirectory, progress }: ApplyRequest,
): Promise<void> {
  while (controller.isActive()) {
    const removed = await removeObsoleteFiles(controller, progress, appDirectory)
    if (isRight(removed)) return
    controller.emit('error', removed.left)
    if (!isObsoleteFileInTheWay(progress, appDirectory)) return
    await sleep(PAUSE_AFTER_FAILURE_MS, controller.params.clock, controller.signal)
  }
}

async function planSteps(controller: InstallController, request: ApplyRequest) {
  const { progress, dataSource, isResumed } = request
  const patches = await queueApplicablePatches(progress, dataSource)
  const { missingFiles, incompleteFiles } = patches.broken
  if (missingFiles.length > 0 || incompleteFiles.length > 0) {
    // Every further attempt would fail in the same way. A repair helps, because it compares all files again.
    progress.status = 'broken'
    throw new InstallErrorMissingDataSource('The data source lacks files or blocks of the progress record')
  }
  const earlierClaims = isResumed ? await readEarlierClaims(progress, patches.sourceFiles) : new Set<string>()
  return makeSteps(controller, request, patches, earlierClaims)
}

interface Signals {
  /** The record has changed. */
  sync(): void
  /** Ends the current pause early, because there may be new work. */
  wake(): void
}

/**
 * Creates the three workers (transfers, reconstruction and commits) and connects them. Each of them first goes through
 * all files of the build, so other work may run in between.
 */
async function makeWork(
  controller: InstallController,
  { appDirectory, progress }: ApplyRequest,
  { paths, sourceFiles, unwrittenPatches, writtenUnreconstructedPatches }: ApplicablePatches,
  earlierClaims: Set<string>,
  { sync, wake }: Signals,
) {
  const install = new InstallProgressController(controller, appDirectory)
  const transfers = makeTransfers({
    install,
    patches: unwrittenPatches,
    onWritten: (patch) => committer.blockWritten(patch),
    wake,
  })
  await setImmediate()
  const { bringAgain } = transfers
  const files = { progress, paths, sourceFiles, earlierClaims }
  const committer = makeFileCommitter({ install, ...files, bringAgain, onEnd: wake })
  await setImmediate()
  const reconstructor = FileReconstructor.make(install, writtenUnreconstructedPatches)

  for (const event of ['tempFileRegistered', 'fileWritten', 'blockWritten'] as const) {
    install.subscribe(event, sync)
  }
  install.subscribe('stop', wake)
  reconstructor.events.subscribe('error', (error) => install.emit('error', error))
  reconstructor.events.subscribe('lost', bringAgain)
  reconstructor.events.subscribe('workDone', () => {
    sync()
    wake()
  })
  return { install, transfers, reconstructor, committer }
}

/** The phases of the apply step. `startNext` continues with the first that is not finished. */
async function makeSteps(
  controller: InstallController,
  request: ApplyRequest,
  patches: ApplicablePatches,
  earlierClaims: Set<string>,
) {
  const { control, appDirectory, progress } = request
  const { clock } = controller.params
  const { waitBlock, attemptExit: wake } = makeInterruptibleBlock(clock)
  const sync = () => void controller.emit('sync', { progress, control })
  const work = await makeWork(controller, request, patches, earlierClaims, { sync, wake })
  const { install, transfers, reconstructor, committer } = work
  void runSecureURLWarmer({
    manager: controller.secureURLManager,
    logger: controller.logger,
    clock,
    isActive: () => install.isActive(),
    queuedFileIds: transfers.queuedFileIds,
  })

  let isRecordSafe = false
  async function startCommits(): Promise<void> {
    // Commits replace the old files. Before the first one, the record on disk must say that the new files are
    // complete.
    isRecordSafe ||= await hardSync(controller, { progress, control })
    if (!isRecordSafe) return void install.emit('error', PatchErrorFileWrite.make(FileAccessError.make({})))
    controller.setStatus('committing')
    committer.start()
  }

  const areObsoleteFilesRemoved = () =>
    ProgressObsoleteFileHelper.allObsoleteFilesRemoved(controller.memos.progressToObsoleteFilesMemo(progress))
  const areDone = () => transfers.isAllWorkDone() && committer.isAllWorkDone() && areObsoleteFilesRemoved()
  const areIdle = () => transfers.isIdle() && committer.isIdle() && reconstructor.getActiveJobCount() === 0

  return {
    sync,
    areDone,
    areOver: () => areIdle() && (!install.isActive() || areDone()),
    pass: () => waitBlock(PASS_MS),
    async startNext(): Promise<void> {
      if (!install.isActive()) return controller.stop()
      if (!transfers.isAllWorkDone()) {
        controller.setStatus('downloading')
        return transfers.start()
      }
      if (!transfers.isIdle()) return
      if (!reconstructor.isAllWorkDone()) {
        controller.setStatus('reconstructing')
        return reconstructor.attemptWork()
      }
      if (!committer.isAllWorkDone()) return startCommits()
      // Tries again to remove obsolete files that were in use before.
      await removeObsoleteFiles(controller, progress, appDirectory)
      sync()
    },
  }
}
