import { MapResourceLock } from '../../../shared/core/locks.ts'
import type { RunningGames } from '../launch/follow-session.ts'
import type { UninstallController } from '../removal/uninstall.ts'
import type { InstallController } from '../transfer/transfer.ts'
import type { VerificationController } from '../verify/verify.ts'

/**
 * Allows one operation of each kind per control. If a lock is taken, further operations are refused and do not wait.
 */
export interface ManagerLocks extends RunningGames {
  readonly installationPreparationMap: MapResourceLock<InstallController>
  readonly installMap: MapResourceLock<InstallController>
  /** Null while the build's folder is being renamed. */
  readonly verifyMap: MapResourceLock<VerificationController | null>
  readonly uninstallMap: MapResourceLock<UninstallController>
}

type LockView<Lock> =
  Lock extends MapResourceLock<infer Resource>
    ? Pick<MapResourceLock<Resource>, 'isLocked' | 'getLockedResource' | 'events'>
    : readonly string[]

/** For code that only needs to know what is running. */
export type ManagerLockViews = { readonly [Name in keyof ManagerLocks]: LockView<ManagerLocks[Name]> }

export const makeManagerLocks = (): ManagerLocks => ({
  installationPreparationMap: new MapResourceLock(),
  installMap: new MapResourceLock(),
  verifyMap: new MapResourceLock(),
  uninstallMap: new MapResourceLock(),
  executingMap: new MapResourceLock(),
  executingMultiInstance: [],
})
