/** The first phase of an install: downloads or copies every block that is still missing. */
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, isRight } from '../../../shared/core/result.ts'
import { PatchErrorFileWrite } from '../../../shared/installers/install-errors.ts'
import { makeChainPool } from './chain-pool.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import { installPatch } from './install-patch.ts'
import { isInPlace, PatchQueue } from './patches.ts'
import type { Patch } from './patches.ts'
import { makeFileProvisioner } from './provision.ts'
import { MOST_FAILURES } from './staged-files.ts'

/** How many blocks are downloaded at the same time. As many others may be copied. */
const SLOTS = 5

interface TransfersOptions {
  install: InstallProgressController
  patches: readonly Patch[]
  onWritten(patch: Patch): void
  /** Called when there may be new work. */
  wake(): void
}

export function makeTransfers({ install, patches, onWritten, wake }: TransfersOptions) {
  const dispatchQueue = new PatchQueue(patches)
  const localQueue = new Set<Patch>()
  const provisioner = makeFileProvisioner(install, install.appDirectory)
  let unwritten = patches.length
  let refusedWritesInARow = 0
  const isActive = () => install.isActive()

  function putBack(patch: Patch, error: ErrorRecord): void {
    dispatchQueue.putFirst(patch)
    install.emit('error', error)
  }

  async function provision(patch: Patch): Promise<boolean> {
    const provisioned = await provisioner.provision(patch)
    if (isLeft(provisioned)) putBack(patch, provisioned.left)
    return isRight(provisioned)
  }

  /**
   * Returns false after a failure, which ends the chain. The next pass starts a new one, so that there is a pause
   * between attempts.
   */
  async function transfer(patch: Patch): Promise<boolean> {
    const outcome = await installPatch(install, patch)
    if (isLeft(outcome)) {
      putBack(patch, outcome.left)
      if (PatchErrorFileWrite.codec.is(outcome.left)) refusedWritesInARow += 1
      // If the disk refuses all writes, the same bytes would be downloaded again and again.
      if (refusedWritesInARow === MOST_FAILURES) install.controller.stop()
      return false
    }
    patch.progressBlock.written = true
    unwritten -= 1
    onWritten(patch)
    install.emit('blockWritten', { filePath: patch.filePath, uuid: patch.blockUuid })
    return true
  }

  async function copyNext(): Promise<boolean> {
    const [patch] = localQueue
    if (!patch) return false
    localQueue.delete(patch)
    return (await provision(patch)) && transfer(patch)
  }

  async function dispatchNext(): Promise<boolean> {
    const patch = dispatchQueue.takeFirst()
    if (!patch) return false
    if (!patch.progressBlock.sourceIsRemote) {
      localQueue.add(patch)
      localPool.start()
      return true
    }
    const isReady = isInPlace(patch.filePath, patch.progressBlock) || (await provision(patch))
    return isReady && transfer(patch)
  }

  const onEnd = () => {
    if (unwritten === 0 || !isActive()) wake()
  }
  const localPool = makeChainPool({ limit: SLOTS, isActive, onEnd, job: copyNext })
  const dispatchPool = makeChainPool({ limit: SLOTS, isActive, onEnd, job: dispatchNext })

  // Each pass starts one chain. Waking the install with every stored piece therefore fills all slots soon after the
  // first bytes have arrived.
  install.subscribe('blockWritten', () => {
    refusedWritesInARow = 0
    if (dispatchQueue.size > 0 && !dispatchPool.isFull()) wake()
  })

  return {
    /** Starts another chain if there is work for it. */
    start(): void {
      if (dispatchQueue.size > 0) dispatchPool.start()
      else if (localQueue.size > 0) localPool.start()
    },
    isIdle: () => dispatchPool.isIdle() && localPool.isIdle(),
    isAllWorkDone: () => unwritten === 0,
    /** Queues a block again whose bytes have been lost. */
    bringAgain(patch: Patch): void {
      patch.progressBlock.written = false
      patch.progressBlock.writtenBytes = 0
      unwritten += 1
      dispatchQueue.putFirst(patch)
    },
    *queuedFileIds(): Iterable<string> {
      for (const { sourceFile } of dispatchQueue) yield sourceFile.uuid
    },
  }
}
