/** The events that the parts of the manager publish, by topic. */
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { SubprocessLog } from '../../../shared/frame/game-process.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { InstallationPreparation } from '../../../shared/installers/install-status.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import type { VerificationStatusUpdate } from '../../../shared/installers/verification.ts'
import type { VerificationSummary } from '../verify/verify.ts'

/**
 * Set and delete share this shape, so a listener of delete also receives the control itself and
 * need not look it up by id.
 */
interface ControlChange {
  controlId: string
  control: Control
}

/**
 * Each call makes separate emitters. Publishers and listeners only meet if they hold the object of
 * the same call, so makeManager calls this once and hands the result on in its parts and in news.
 */
export const makeManagerEvents = () => ({
  /** A control has changed in a way that no other event reports. */
  arbitraryActivityChange: new BaseAppEvent<{ change: { controlId: string } }>(),
  subprocessLog: new BaseAppEvent<{ log: { log: SubprocessLog; controlId: string } }>(),
  control: new BaseAppEvent<{ set: ControlChange; delete: ControlChange }>(),
  installationPreparation: new BaseAppEvent<{
    prepare: { controlId: string; data: InstallationPreparation }
  }>(),
  installation: new BaseAppEvent<{
    installed: string
    /**
     * The record travels with the event, so a listener can show it without loading it.
     */
    syncUI: { progress: ProgressRecord; controlId: string }
  }>(),
  uninstallation: new BaseAppEvent<{ uninstalled: string }>(),
  installationErrors: new BaseAppEvent<{ message: { controlId: string; error: ErrorRecord } }>(),
  verification: new BaseAppEvent<{
    update: { controlId: string; status: VerificationStatusUpdate }
    finished: { controlId: string; summary: VerificationSummary }
  }>(),
})

/**
 * Derived from the factory, so a topic that is added there is typed here as well.
 */
export type ManagerEvents = ReturnType<typeof makeManagerEvents>
