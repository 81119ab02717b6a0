/**
 * The apply step of an install. First all transfers, then all staged blocks are put together, then the files are
 * committed one by one. The progress record follows every change, so that an install that was cut off at any
 * moment goes on from its record.
 */
import { makeInterruptibleBlock } from '../../../shared/core/tasks.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, isRight, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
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
import { makeChainPool } from './chain-pool.ts'
import { makeFileCommitter } from './commit-files.ts'
import { hardSync } from './install-controller.ts'
import type { InstallController } from './install-controller.ts'
import { InstallProgressController } from './install-progress-controller.ts'
import { installPatch } from './install-patch.ts'
import { removeObsoleteFiles } from './obsolete-files.ts'
import { isInPlace, PatchQueue, queueApplicablePatches } from './patches.ts'
import type { Patch } from './patches.ts'
import { makeFileProvisioner } from './provision.ts'
import { FileReconstructor } from './reconstruct.ts'
import { runSecureURLWarmer } from './secure-urls.ts'

const TRANSFERS = 5
const PASS_MS = 500

export interface ApplyRequest {
  control: Control
  appDirectory: string
  progress: ProgressLazyReconstr
  dataSource: DataSourceV2
  /** The record comes from an earlier run, whose last claims may have been lost with the machine's power. */
  isResumed?: boolean
}

/** Failures are emitted on the controller. Done exactly when the record's status is "installed". */
export async function applyDataSourceV2(controller: InstallController, request: ApplyRequest): Promise<void> {
  const outcome = await tryRightCatchUnknown(() => apply(controller, request))
  if (isLeft(outcome)) controller.emit('error', outcome.left)
}

async function apply(
  controller: InstallController,
  { control, appDirectory, progress, dataSource, isResumed = false }: ApplyRequest,
): Promise<Result<ErrorRecord, null>> {
  const { unwrittenPatches, writtenUnreconstructedPatches, broken } = queueApplicablePatches(
    progress,
    dataSource,
  )
  if (broken.missingFiles.length > 0 || broken.incompleteFiles.length > 0) {
    throw new InstallErrorMissingDataSource('The data source lacks files or blocks of the progress record')
  }
  const { params } = controller
  const install = new InstallProgressController(controller, appDirectory)
  const { waitBlock, attemptExit: wake } = makeInterruptibleBlock(params.clock)
  const sync = () => void controller.emit('sync', { progress, control })
  const emitError = (error: ErrorRecord) => void install.emit('error', error)

  const dispatchQueue = new PatchQueue(unwrittenPatches)
  const localQueue = new Set<Patch>()
  let unwritten = unwrittenPatches.length

  const bringAgain = (patch: Patch) => {
    patch.progressBlock.written = false
    patch.progressBlock.writtenBytes = 0
    unwritten += 1
    dispatchQueue.putFirst(patch)
  }
  const committer = makeFileCommitter({ install, progress, dataSource, isResumed, bringAgain, onEnd: wake })

  const reconstructor = FileReconstructor.make(install, writtenUnreconstructedPatches)
  reconstructor.events.subscribe('error', emitError)
  reconstructor.events.subscribe('lost', bringAgain)
  reconstructor.events.subscribe('workDone', () => {
    sync()
    wake()
  })
  install.subscribe('tempFileRegistered', sync)
  install.subscribe('fileWritten', sync)
  install.subscribe('blockWritten', () => {
    sync()
    // One chain starts with each pass, so the slots fill up as soon as the first bytes arrive.
    if (dispatchQueue.size > 0 && !dispatchPool.isFull()) wake()
  })
  install.subscribe('stop', wake)

  const removed = await removeObsoleteFiles(controller, progress, appDirectory)
  if (isLeft(removed)) emitError(removed.left)
  sync()

  const provisioner = makeFileProvisioner(install, appDirectory)

  /** A patch whose file cannot be made stays out of the queues. */
  async function provision(patch: Patch): Promise<boolean> {
    const provisioned = await provisioner.provision(patch)
    if (isLeft(provisioned)) emitError(provisioned.left)
    return isRight(provisioned)
  }

  async function transfer(patch: Patch): Promise<boolean> {
    const outcome = await installPatch(install, patch)
    if (isLeft(outcome)) {
      dispatchQueue.putFirst(patch)
      emitError(outcome.left)
      return false
    }
    patch.progressBlock.written = true
    unwritten -= 1
    committer.blockWritten(patch)
    install.emit('blockWritten', { filePath: patch.filePath, uuid: patch.blockUuid })
    return true
  }

  // After a failure the next pass comes at its usual time, which spaces the attempts out.
  const onTransfersEnd = () => {
    if (unwritten === 0 || !install.isActive()) wake()
  }
  const isActive = () => install.isActive()

  const localPool = makeChainPool({
    limit: TRANSFERS,
    isActive,
    onEnd: onTransfersEnd,
    async job() {
      const [patch] = localQueue
      if (!patch) return false
      localQueue.delete(patch)
      return (await provision(patch)) && transfer(patch)
    },
  })
  const dispatchPool = makeChainPool({
    limit: TRANSFERS,
    isActive,
    onEnd: onTransfersEnd,
    async job() {
      const patch = dispatchQueue.takeFirst()
      if (!patch) return false
      if (!patch.progressBlock.sourceIsRemote) {
        localQueue.add(patch)
        localPool.start()
        return true
      }
      const isStaged = !isInPlace(patch.filePath, patch.progressBlock)
      return (!isStaged || (await provision(patch))) && transfer(patch)
    },
  })

  void runSecureURLWarmer({
    manager: controller.secureURLManager,
    logger: controller.logger,
    clock: params.clock,
    isActive,
    *queuedFileIds() {
      for (const { sourceFile } of dispatchQueue) yield sourceFile.uuid
    },
  })

  let isRecordSafe = false
  async function commitNext(): Promise<void> {
    // From the first commit on, the old files go. The record must know by then that the new ones are complete.
    isRecordSafe ||= await hardSync(controller, { progress, control })
    if (!isRecordSafe) return emitError(PatchErrorFileWrite.make(FileAccessError.make({})))
    controller.setStatus('committing')
    committer.start()
  }

  async function removeRemainingObsoleteFiles(): Promise<void> {
    await removeObsoleteFiles(controller, progress, appDirectory)
    sync()
  }

  const areObsoleteFilesRemoved = () =>
    ProgressObsoleteFileHelper.allObsoleteFilesRemoved(controller.memos.progressToObsoleteFilesMemo(progress))
  const isDone = () => unwritten === 0 && committer.isAllWorkDone() && areObsoleteFilesRemoved()
  const areTransfersIdle = () => dispatchPool.isIdle() && localPool.isIdle()
  const isIdle = () => areTransfersIdle() && committer.isIdle() && reconstructor.getActiveJobCount() === 0

  async function startNextStep(): Promise<void> {
    if (!install.isActive()) controller.stop()
    else if (dispatchQueue.size > 0) {
      controller.setStatus('downloading')
      dispatchPool.start()
    } else if (localQueue.size > 0) localPool.start()
    else if (unwritten > 0 || !areTransfersIdle()) return
    else if (!reconstructor.isAllWorkDone()) {
      controller.setStatus('reconstructing')
      reconstructor.attemptWork()
    } else if (!committer.isAllWorkDone()) await commitNext()
    else if (!areObsoleteFilesRemoved()) await removeRemainingObsoleteFiles()
  }

  while (!isIdle() || (install.isActive() && !isDone())) {
    await startNextStep()
    if (!isIdle() || !isDone()) await waitBlock(PASS_MS)
  }
  if (isDone() && progress.status === 'installing') progress.status = 'installed'
  return right(null)
}
