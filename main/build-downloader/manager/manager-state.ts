/** What is installed, what is being done to it, and who is told. Every part of the manager works on this. */
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { MapResourceLock } from '../../../shared/core/locks.ts'
import type { SubprocessLog } from '../../../shared/frame/game-process.ts'
import type { Control, ControlMap } from '../../../shared/installers/control.ts'
import type { InstallationPreparation } from '../../../shared/installers/install-status.ts'
import type { Progress } from '../../../shared/installers/progress.ts'
import type { VerificationStatusUpdate } from '../../../shared/installers/verification.ts'
import { log } from '../log.ts'
import type { RunningGames } from '../launch/follow-session.ts'
import type { UninstallController } from '../removal/uninstall.ts'
import { saveControlMap } from '../stores/control-map.ts'
import type { DownloaderPaths } from '../stores/paths.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import type { InstallController } from '../transfer/install-controller.ts'
import type { VerificationController, VerificationSummary } from '../verify/verify.ts'

export interface ControlChange {
  controlId: string
  control: Control
}

const makeManagerEvents = () => ({
  /** Something about a control has changed that no other event tells. */
  arbitraryActivityChange: new BaseAppEvent<{ change: { controlId: string } }>(),
  subprocessLog: new BaseAppEvent<{ log: { log: SubprocessLog; controlId: string } }>(),
  localBlocksCacheAddresses: new BaseAppEvent<{ change: ReadonlySet<string> }>(),
  control: new BaseAppEvent<{ set: ControlChange; delete: ControlChange }>(),
  installationPreparation: new BaseAppEvent<{
    prepare: { controlId: string; data: InstallationPreparation }
  }>(),
  installation: new BaseAppEvent<{ installed: string; syncUI: { progress: Progress; controlId: string } }>(),
  uninstallation: new BaseAppEvent<{ uninstalled: string }>(),
  installationErrors: new BaseAppEvent<{ message: { controlId: string; error: ErrorRecord } }>(),
  verification: new BaseAppEvent<{
    update: { controlId: string; status: VerificationStatusUpdate }
    finished: { controlId: string; summary: VerificationSummary }
  }>(),
})

export interface ManagerState extends RunningGames {
  readonly events: ReturnType<typeof makeManagerEvents>
  readonly controls: Map<string, Control>
  readonly progressCache: ProgressCache
  // One piece of work of each kind for a control. Work that finds its lock held is refused, it never waits.
  readonly installationPreparationMap: MapResourceLock<InstallController>
  readonly installMap: MapResourceLock<InstallController>
  readonly verifyMap: MapResourceLock<VerificationController>
  readonly uninstallMap: MapResourceLock<UninstallController>
  /** Resolves once the controls as they are now, or newer ones, are on disk. */
  sync(): Promise<void>
  saveControl(control: Control): Promise<void>
}

interface StateOptions {
  paths: DownloaderPaths
  controlMap: ControlMap
  progressCache: ProgressCache
}

export function makeManagerState({ paths, controlMap, progressCache }: StateOptions): ManagerState {
  const known = Object.entries(controlMap.map).filter(
    (entry): entry is [string, Control] => entry[1] !== null,
  )
  const controls = new Map(known)
  const events = makeManagerEvents()
  let saving: Promise<unknown> = Promise.resolve()

  const state: ManagerState = {
    events,
    controls,
    progressCache,
    installationPreparationMap: new MapResourceLock(),
    installMap: new MapResourceLock(),
    verifyMap: new MapResourceLock(),
    uninstallMap: new MapResourceLock(),
    executingMap: new MapResourceLock(),
    executingMultiInstance: [],
    async sync() {
      // One save after the other, so that the file and its twin never hold each other's older content.
      saving = saving.then(async () => {
        const { error } = await saveControlMap(paths, { map: Object.fromEntries(controls) })
        if (error) log.error('sync', { error })
      })
      await saving
    },
    async saveControl(control) {
      controls.set(control.controlId, control)
      await state.sync()
      events.control.emit('set', { controlId: control.controlId, control })
    },
  }
  return state
}
