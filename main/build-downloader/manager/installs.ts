/** Installing, updating, repairing and resuming. Refusals are answered at once; the work itself goes on alone. */
import { randomUUID } from 'node:crypto'

import { BuildInfoManifestCodec, DiffCacheCodec } from '../../../shared/api/build-info/records.ts'
import type { BuildInfoManifest } from '../../../shared/api/build-info/records.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Control } from '../../../shared/installers/control.ts'
import { ControlRule } from '../../../shared/installers/download-rules.ts'
import type { DownloadStateTree } from '../../../shared/installers/download-state.ts'
import type {
  InstallRequest,
  RepairRequest,
  ResumeRequest,
  RuntimeDependencies,
  UpdateRequest,
} from '../../../shared/installers/download-manager-channels.ts'
import type { DataSource } from '../../../shared/installers/data-source.ts'
import type { InstallMode } from '../../../shared/installers/install-mode.ts'
import type { Progress } from '../../../shared/installers/progress.ts'
import {
  makeDiffCacheInvalid,
  makeDMInstallManifestInvalid,
} from '../../../shared/installers/store-errors.ts'
import { log } from '../log.ts'
import { removeUnfinishedWrites } from '../stores/control-files.ts'
import { initInstall, resumeInstall } from '../transfer/transfer.ts'
import type { InstallController, PreparedInstall } from '../transfer/transfer.ts'
import { makeDownloadStateTree, makeImmediateDownloadStateTree } from './download-states.ts'
import { makeInstallControllers } from './install-controllers.ts'
import type { InstallsOptions } from './install-controllers.ts'
import type { ManagerState } from './manager-state.ts'

type Installed = Promise<Result<unknown, Control>>
type Rule = (tree: DownloadStateTree) => boolean

interface Preparation {
  control: Control
  manifest: BuildInfoManifest
  installMode: InstallMode
  additionalData?: Record<string, string> | null | undefined
}

export function makeInstalls(state: ManagerState, options: InstallsOptions) {
  const { makeInstallController, setLocalBlocksCacheAddresses } = makeInstallControllers(state, options)
  const running = new Set<Promise<unknown>>()

  /** Remembers the work until it has ended. */
  function track<T>(work: Promise<T> | null): Promise<T> | null {
    if (!work) return null
    running.add(work)
    const forget = () => void running.delete(work)
    work.then(forget, forget)
    return work
  }

  state.installMap.events.subscribe('unlocked', ({ resource }) => resource.cleanUp())

  /** Goes on alone once it has begun. Null when the control is being installed already. */
  function apply(
    controller: InstallController,
    control: Control,
    { progress, dataSource }: { progress: Progress; dataSource?: DataSource },
  ): Control | null {
    const request = {
      control,
      controller,
      progressFromStorage: progress,
      dataSourceFromStorage: dataSource ?? null,
    }
    const applying = track(state.installMap.run(control.controlId, controller, () => resumeInstall(request)))
    applying?.then(
      ({ error }) => error && logFailure(control, error),
      (error: unknown) => logFailure(control, error),
    )
    return applying && control
  }

  async function prepare(
    controller: InstallController,
    { control, ...request }: Preparation,
  ): Promise<PreparedInstall | null> {
    const work = async () => {
      // An attempt that was cut off before the control was known has left them.
      await removeUnfinishedWrites(control)
      const additionalData = request.additionalData ?? undefined
      return initInstall({ ...request, control, controller, additionalData })
    }
    return track(state.installationPreparationMap.run(control.controlId, controller, work))
  }

  interface Start extends Preparation {
    runtimeDependencies: RuntimeDependencies
    /** Asked once more just before the work begins. */
    mayStart: Rule
    isAnnounced: boolean
  }

  async function start({ runtimeDependencies, mayStart, isAnnounced, ...preparation }: Start): Installed {
    const { control } = preparation
    const made = await makeInstallController(control.controlId, runtimeDependencies)
    if (isLeft(made)) return made
    const controller = made.right
    if (isAnnounced) announceEnd(controller)
    let isApplying = false
    try {
      // While the log was being opened, other work on the control may have begun.
      if (!mayStart(treeNow(control))) return left(null)
      const prepared = await prepare(controller, preparation)
      const applied = prepared && apply(controller, control, prepared)
      isApplying = applied !== null
      return applied ? right(applied) : left(null)
    } finally {
      if (!isApplying) controller.cleanUp()
    }
  }

  const treeNow = ({ controlId, parentControlId }: Control) =>
    makeImmediateDownloadStateTree(state, controlId, parentControlId ?? undefined)

  function announceEnd(controller: InstallController): void {
    controller.subscribe('finished', () => state.events.installation.emit('installed', controller.controlId))
  }

  /** The control, when the rule allows the action on it. */
  async function allowedControl(controlId: string, rule: Rule): Promise<Control | null> {
    const tree = await makeDownloadStateTree(state, controlId)
    return rule(tree) ? tree.own.control : null
  }

  /** An install that was stopped announces nothing more. */
  function stopInstall(controller: InstallController): void {
    controller.clear('finished')
    controller.stop()
  }

  function pauseAll(): void {
    for (const controller of state.installMap.mapLock.values()) stopInstall(controller)
  }

  return {
    async install({ controlId, appDirectory, manifest, ...request }: InstallRequest): Installed {
      if (controlId) {
        const tree = await makeDownloadStateTree(state, controlId)
        if (!ControlRule.canInstall(tree)) return left(null)
      }
      if (!BuildInfoManifestCodec.is(manifest)) return left(makeDMInstallManifestInvalid())
      return start({
        ...request,
        control: { appDirectory, controlId: controlId || randomUUID() },
        manifest,
        installMode: { t: 'CLEANINSTALL' },
        mayStart: ControlRule.canInstall,
        isAnnounced: true,
      })
    },

    async installDLC({
      parentControlId,
      manifest,
      runtimeDependencies,
    }: Pick<InstallRequest, 'manifest' | 'runtimeDependencies'> & { parentControlId: string }): Installed {
      const controlId = randomUUID()
      const tree = await makeDownloadStateTree(state, controlId, parentControlId)
      const parent = tree.parent?.control
      if (!parent || !ControlRule.canInstall(tree)) return left(null)
      if (!BuildInfoManifestCodec.is(manifest)) return left(makeDMInstallManifestInvalid())
      const control = {
        appDirectory: parent.appDirectory,
        appLinkDirectory: null,
        controlId,
        parentControlId,
      }
      return start({
        control,
        manifest,
        runtimeDependencies,
        installMode: { t: 'CLEANINSTALL' },
        mayStart: ControlRule.canInstall,
        isAnnounced: false,
      })
    },

    async update({ controlId, manifest, installMode, ...request }: UpdateRequest): Installed {
      const control = await allowedControl(controlId, ControlRule.canUpdate)
      if (!control) return left(null)
      if (!BuildInfoManifestCodec.is(manifest)) return left(makeDMInstallManifestInvalid())
      if (installMode.t === 'WITHDIFFCACHE' && !DiffCacheCodec.is(installMode.diff)) {
        return left(makeDiffCacheInvalid())
      }
      const mayStart = ControlRule.canUpdate
      return start({ ...request, control, manifest, installMode, mayStart, isAnnounced: true })
    },

    async repair({ controlId, manifest, ...request }: RepairRequest): Installed {
      const control = await allowedControl(controlId, ControlRule.canRepair)
      if (!control || !BuildInfoManifestCodec.is(manifest)) return left(null)
      const installMode = { t: 'LOCALDIFFCACHE' } as const
      const mayStart = ControlRule.canRepair
      return start({ ...request, control, manifest, installMode, mayStart, isAnnounced: false })
    },

    async resumeInstallation({ controlId, runtimeDependencies }: ResumeRequest): Installed {
      const control = await allowedControl(controlId, ControlRule.canResumeInstallation)
      const progress = control && (await state.progressCache.load(control))
      if (!progress) return left(null)
      const made = await makeInstallController(controlId, runtimeDependencies)
      if (isLeft(made)) return made
      const controller = made.right
      announceEnd(controller)
      const isStillAllowed = ControlRule.canResumeInstallation(treeNow(control))
      const applied = isStillAllowed ? apply(controller, control, { progress }) : null
      if (!applied) controller.cleanUp()
      return applied ? right(applied) : left(null)
    },

    async pauseInstallation({ controlId }: { controlId: string }): Promise<Result<null, null>> {
      const tree = await makeDownloadStateTree(state, controlId)
      const controller = state.installMap.getLockedResource(controlId)
      if (!controller || !ControlRule.canPauseInstallation(tree)) return left(null)
      stopInstall(controller)
      return right(null)
    },

    /** Running installs are paused; the page resumes them under the new limit. */
    setSpeedLimit(speedLimit: number): void {
      options.speedLimitState.setSpeedLimit(speedLimit)
      pauseAll()
    },

    stopAllActivity: pauseAll,

    /** For the end of the hub: stops all installs, prepared ones too, and resolves once their state is on disk. */
    async endAllInstalls(): Promise<void> {
      for (const controller of state.installationPreparationMap.mapLock.values()) controller.stop()
      while (running.size > 0) {
        pauseAll()
        await Promise.allSettled(running)
      }
    },

    setLocalBlocksCacheAddresses,
  }
}

function logFailure({ controlId }: Control, error: unknown): void {
  log.error('install', { controlId, error })
}
