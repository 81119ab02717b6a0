/** Connects each install to its files, its log and the rest of the manager, until it is cleaned up. */
import type { Clock } from '../../../shared/core/clock.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { RuntimeDependencies } from '../../../shared/installers/download-manager-channels.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import { InstallController } from '../transfer/transfer.ts'
import type { InstallParams } from '../transfer/transfer.ts'
import type { Controls } from './controls.ts'
import { makeErrorFilter } from './error-filter.ts'
import { openInstallLog } from './install-log.ts'
import type { InstallLog, InstallLogPlace } from './install-log.ts'
import type { ManagerEvents } from './manager-events.ts'

/** The options that all installs have in common. */
export interface InstallsOptions extends Omit<InstallParams, keyof RuntimeDependencies | 'progressCache'> {
  clock: Clock
  log: InstallLogPlace
}

export interface InstallControllers {
  makeInstallController(
    controlId: string,
    runtimeDependencies: RuntimeDependencies,
  ): Promise<Result<ErrorRecord, InstallController>>
  /** Ignores invalid addresses. */
  setLocalBlocksCacheAddresses(addresses: readonly string[]): void
}

interface InstallControllersParts {
  events: Pick<
    ManagerEvents,
    'installation' | 'installationPreparation' | 'installationErrors' | 'arbitraryActivityChange'
  >
  progressCache: Pick<ProgressCache, 'load' | 'sync' | 'hardSync'>
  saveControl: Controls['saveControl']
}

export function makeInstallControllers(
  { events, progressCache, saveControl }: InstallControllersParts,
  options: InstallsOptions,
): InstallControllers {
  const { speedLimitState } = options
  const localBlocksCache = new BaseAppEvent<{ change: ReadonlySet<string> }>()
  let localBlocksCacheAddresses: ReadonlySet<string> = new Set()

  function connect(controller: InstallController, log: InstallLog): void {
    const { controlId } = controller
    const isNews = makeErrorFilter()
    controller.logger.subscribe('log', log.write)
    controller.subscribe('preparing', (data) =>
      events.installationPreparation.emit('prepare', { controlId, data }),
    )
    controller.subscribe('error', (error) => {
      if (controller.checkIfErrorIsIgnorable(error) || !isNews(error)) return
      log.writeError(error)
      events.installationErrors.emit('message', { controlId, error })
    })
    controller.subscribe('syncControl', saveControl)
    controller.subscribe('sync', ({ control, progress }) => void progressCache.sync(control, progress))
    controller.subscribe('hardSync', async ({ control, progress }) => {
      const saved = await progressCache.hardSync(control, progress)
      events.arbitraryActivityChange.emit('change', { controlId })
      return saved
    })
    controller.subscribe('syncUI', (update) => events.installation.emit('syncUI', update))
  }

  function followSettings(controller: InstallController): void {
    controller.localBlocksCacheAddresses = localBlocksCacheAddresses
    controller.speedRegulator.setSpeedLimit(speedLimitState.state.speedLimit)
    controller.cleanupFunctions.push(
      localBlocksCache.subscribe('change', (addresses) => {
        controller.localBlocksCacheAddresses = addresses
      }),
      speedLimitState.subscribe(({ speedLimit }) => controller.speedRegulator.setSpeedLimit(speedLimit)),
    )
  }

  return {
    async makeInstallController(controlId, runtimeDependencies) {
      const log = await openInstallLog(options.log)
      if (isLeft(log)) return log
      const params = { ...options, ...runtimeDependencies, progressCache }
      const controller = new InstallController(controlId, params)
      connect(controller, log.right)
      followSettings(controller)
      controller.cleanupFunctions.push(log.right.close)
      return right(controller)
    },

    setLocalBlocksCacheAddresses(addresses) {
      localBlocksCacheAddresses = new Set(addresses.filter((address) => URL.canParse(address)))
      localBlocksCache.emit('change', localBlocksCacheAddresses)
    },
  }
}
