/** Starts, stops and ends installs. The caller has already checked that an install is allowed. */
import type { BuildInfoManifest } from '../../../shared/api/build-info/records.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { DataSource } from '../../../shared/installers/data-source.ts'
import type { RuntimeDependencies } from '../../../shared/installers/download-manager-channels.ts'
import type { DownloadStateTree } from '../../../shared/installers/download-state.ts'
import type { InstallMode } from '../../../shared/installers/install-mode.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import { downloadLog } from '../log.ts'
import { removeUnfinishedWrites } from '../stores/control-files.ts'
import { initInstall, resumeInstall } from '../transfer/transfer.ts'
import type { InstallController } from '../transfer/transfer.ts'
import type { DownloadStates } from './download-states.ts'
import type { InstallControllers } from './install-controllers.ts'
import type { ManagerEvents } from './manager-events.ts'
import type { ManagerLocks } from './manager-locks.ts'

export type Installed = Promise<Result<unknown, Control>>
export type RunRule = (tree: DownloadStateTree) => boolean

interface Run {
  control: Control
  runtimeDependencies: RuntimeDependencies
  /** Checked once more just before the work begins. */
  mayStart: RunRule
  isAnnounced: boolean
  /** Called when the install has ended completely, whether it has succeeded or not. */
  onEnd?(): void
}

interface FirstRun extends Run {
  manifest: BuildInfoManifest
  installMode: InstallMode
  isRepair?: boolean
  additionalData?: Record<string, string> | null | undefined
}

interface Work {
  progress: ProgressRecord
  dataSource?: DataSource
}

export interface InstallRuns {
  /** Resolves once everything is prepared. The transfer then continues in the background. */
  start(run: FirstRun): Installed
  resume(run: Run & { progress: ProgressRecord }): Installed
  isInstalling(): boolean
  /** False if the control is not being installed. */
  pause(controlId: string): boolean
  pauseAll(): void
  /** Resolves once no install is running. */
  settled(): Promise<void>
  /**
   * Call this before the hub ends. Stops all installs, even those in preparation, and resolves once their state is on
   * disk.
   */
  endAll(): Promise<void>
}

interface InstallRunsParts {
  locks: Pick<ManagerLocks, 'installMap' | 'installationPreparationMap' | 'verifyMap'>
  events: Pick<ManagerEvents, 'installation'>
  states: Pick<DownloadStates, 'makeImmediateDownloadStateTree'>
  controllers: Pick<InstallControllers, 'makeInstallController'>
}

export function makeInstallRuns({ locks, events, states, controllers }: InstallRunsParts): InstallRuns {
  const { installMap, installationPreparationMap, verifyMap } = locks
  const running = new Set<Promise<unknown>>()
  let isHubEnding = false
  installMap.events.subscribe('unlocked', ({ resource }) => resource.cleanUp())

  /** Keeps the work in `running` until it has ended. */
  function track<T>(work: Promise<T> | null): Promise<T> | null {
    if (!work) return null
    running.add(work)
    const forget = () => void running.delete(work)
    work.then(forget, forget)
    return work
  }

  async function prepare(controller: InstallController, run: FirstRun): Promise<Work | null> {
    const { control, manifest, installMode, isRepair, additionalData } = run
    const work = async () => {
      // An attempt that was interrupted before its control was saved may have left such files.
      await removeUnfinishedWrites(control)
      const request = { control, controller, manifest, installMode, isRepair }
      return initInstall({ ...request, additionalData: additionalData ?? undefined })
    }
    return track(installationPreparationMap.run(control.controlId, controller, work))
  }

  /** Continues in the background. False if the control is already being installed. */
  function apply(controller: InstallController, control: Control, { progress, dataSource }: Work): boolean {
    const request = {
      control,
      controller,
      progressFromStorage: progress,
      dataSourceFromStorage: dataSource ?? null,
    }
    const applying = track(installMap.run(control.controlId, controller, () => resumeInstall(request)))
    applying?.then(
      ({ error }) => error && logFailure(control, error),
      (error: unknown) => logFailure(control, error),
    )
    return applying !== null
  }

  async function begin(
    run: Run,
    findWork: (controller: InstallController) => Promise<Work | null>,
  ): Installed {
    const { control } = run
    const { controlId, parentControlId } = control
    const made = await controllers.makeInstallController(controlId, run.runtimeDependencies)
    if (isLeft(made)) {
      run.onEnd?.()
      return made
    }
    const controller = made.right
    if (run.onEnd) controller.cleanupFunctions.push(run.onEnd)
    if (run.isAnnounced) {
      controller.subscribe('finished', () => events.installation.emit('installed', controlId))
    }
    let isApplying = false
    try {
      // While the log was being opened, other work on the control may have begun, or its folder may have been renamed.
      const tree = states.makeImmediateDownloadStateTree(controlId, parentControlId)
      const { appDirectory } = tree.own.control ?? control
      const isMoved = appDirectory !== control.appDirectory || verifyMap.getLockedResource(controlId) === null
      const isAllowed = !isHubEnding && !isMoved && run.mayStart(tree)
      const work = isAllowed ? await findWork(controller) : null
      isApplying = work !== null && apply(controller, control, work)
      return isApplying ? right(control) : left(null)
    } finally {
      if (!isApplying) controller.cleanUp()
    }
  }

  /** A stopped install must not be announced as finished. */
  function stop(controller: InstallController): void {
    controller.clear('finished')
    controller.stop()
  }

  function pauseAll(): void {
    for (const controller of installMap.mapLock.values()) stop(controller)
  }

  async function settled(): Promise<void> {
    while (running.size > 0) await Promise.allSettled(running)
  }

  return {
    start: (run) => begin(run, (controller) => prepare(controller, run)),
    resume: ({ progress, ...run }) => begin(run, () => Promise.resolve({ progress })),
    isInstalling: () => installMap.mapLock.size > 0,
    pause(controlId) {
      const controller = installMap.getLockedResource(controlId)
      if (controller) stop(controller)
      return controller !== undefined
    },
    pauseAll,
    settled,
    async endAll() {
      isHubEnding = true
      for (const controller of installationPreparationMap.mapLock.values()) controller.stop()
      while (running.size > 0) {
        pauseAll()
        await Promise.allSettled(running)
      }
    },
  }
}

function logFailure({ controlId }: Control, error: unknown): void {
  downloadLog.error('install', { controlId, error })
}
