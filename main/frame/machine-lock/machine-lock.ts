/** Prevents a second hub process from using the same data folder, however it was started. */
import path from 'node:path'

import { sleep } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { noData, makeSerializableErrorCodec } from '../../../shared/core/errors.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import { dataDirPaths } from '../data-folders/data-dir-paths.ts'
import type { DataDirPaths } from '../data-folders/data-dir-paths.ts'
import { fatalErrors } from '../fatal-errors.ts'
import type { Feature, Hub } from '../hub.ts'
import type { LockHandle } from './lock-handle.ts'
import { VALIDITY_MS } from './lock-file.ts'
import { makeLockHandleTimeBased } from './time-based-lock.ts'
import { makeLockHandleWindowsWithPause } from './windows-lock.ts'

export const MachineLockFailedError = makeSerializableErrorCodec('MachineLockFailedError', noData)

export interface MachineLockPaths {
  getMachineLockDirPath(): string
  getMachineLockFilePath(): string
}

export const MachineLockPathsHelper = {
  make(dataDirs: DataDirPaths): MachineLockPaths {
    const dir = path.join(dataDirs.getAppDataDir(), '.lock')
    return {
      getMachineLockDirPath: () => dir,
      getMachineLockFilePath: () => path.join(dir, 'lockfile'),
    }
  },
}

interface LockOptions {
  paths: MachineLockPaths
  platform: NodePlatform
  clock: Clock
}

/** Some studios keep their members' data on a server, and a command shell cannot work in such a folder. */
const isOnNetwork = (place: string): boolean => /^[\\/]{2}/.test(place)

/** Null when another hub holds the lock. */
export async function attemptLockApplication({
  paths,
  platform,
  clock,
}: LockOptions): Promise<LockHandle | null> {
  const lockFilePath = paths.getMachineLockFilePath()
  const hasShell = platform === 'win32' && !isOnNetwork(lockFilePath)
  const make = hasShell ? makeLockHandleWindowsWithPause : makeLockHandleTimeBased
  const handle = make({ lockFilePath, clock })
  const taken = await handle.initiateLock().catch(() => null)
  return taken?._tag === 'Right' ? handle : null
}

/**
 * Ends all work before the dialog opens. Another hub may already use the same data, and the dialog can stay open for a
 * long time.
 */
async function endAfterBreach(hub: Hub): Promise<void> {
  await hub.stop()
  await hub
    .use(fatalErrors)
    .killAppFromMachineLockFailure()
    .catch(() => {})
}

export const machineLockFeature: Feature = {
  name: 'machine lock',
  async start(hub) {
    const { clock, platform } = hub.machine
    const options = { paths: MachineLockPathsHelper.make(hub.use(dataDirPaths)), platform, clock }
    let lock = await attemptLockApplication(options)
    if (!lock) {
      // A hub that was killed a moment ago could not release its lock, which expires soon.
      await sleep(VALIDITY_MS, clock)
      lock = await attemptLockApplication(options)
    }
    if (!lock) return MachineLockFailedError.make(null)
    hub.onStop(lock.unlock)
    lock.events.subscribe('breached', () => void endAfterBreach(hub))
  },
}
