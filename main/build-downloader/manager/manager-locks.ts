import { MapResourceLock } from '../../../shared/core/locks.ts'
import type { RunningGames } from '../launch/follow-session.ts'
import type { UninstallController } from '../removal/uninstall.ts'
import type { InstallController } from '../transfer/transfer.ts'
import type { VerificationController } from '../verify/verify.ts'

/** One piece of work of each kind for a control. Work that finds its lock held is refused, it never waits. */
export interface ManagerLocks extends RunningGames {
  readonly installationPreparationMap: MapResourceLock<InstallController>
  readonly installMap: MapResourceLock<InstallController>
  /** Null while the build's folder is getting another name. */
  readonly verifyMap: MapResourceLock<VerificationController | null>
  readonly uninstallMap: MapResourceLock<UninstallController>
}

type LockView<Lock> =
  Lock extends MapResourceLock<infer Resource>
    ? Pick<MapResourceLock<Resource>, 'isLocked' | 'getLockedResource' | 'events'>
    : readonly string[]

/** For those who only look at what goes on. */
export type ManagerLockViews = { readonly [Name in keyof ManagerLocks]: LockView<ManagerLocks[Name]> }

export const makeManagerLocks = (): ManagerLocks => ({
  installationPreparationMap: new MapResourceLock(),
  installMap: new MapResourceLock(),
  verifyMap: new MapResourceLock(),
  uninstallMap: new MapResourceLock(),
  executingMap: new MapResourceLock(),
  executingMultiInstance: [],
})
