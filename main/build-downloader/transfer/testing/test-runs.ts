/** Runs installs in the same way as the download manager, for tests and benchmarks that have their own backend. */
import path from 'node:path'

import type { Clock } from '../../../../shared/core/clock.ts'
import type { ErrorRecord } from '../../../../shared/core/errors.ts'
import type { BuildInfoManifest } from '../../../../shared/api/build-info/records.ts'
import type { Control } from '../../../../shared/installers/control.ts'
import type { InstallMode } from '../../../../shared/installers/install-mode.ts'
import type { APIParam } from '../../../../shared/request/api-param.ts'
import type { Session } from '../../../../shared/session/session.ts'
import { hurriedClock } from '../../../../test/clock.ts'
import { makeProgressCache } from '../../stores/progress-cache.ts'
import { makeBlockFetcher } from '../block-fetcher.ts'
import { makeChecksums } from '../checksums.ts'
import { makeBuildInfoDifferBinding } from '../differ.ts'
import { initInstall, resumeInstall } from '../install.ts'
import { InstallController } from '../install-controller.ts'
import type { InstallParams } from '../install-controller.ts'
import type { InstallLogEntry } from '../install-logger.ts'
import { makeSpeedLimitState } from '../speed-limit.ts'

const differ = path.resolve(import.meta.dirname, '../../../../test/tools/differ/differ.ts')

/** Shortens all waits. Input and output still take their real time. */
export const makeInstallClock = (): Clock => hurriedClock(200)

export interface Run {
  controller: InstallController
  /** The signs of the errors that a member would see. */
  told: string[]
  log: InstallLogEntry[]
  phases: Set<string>
  isFinished: boolean
}

/** Called before the install begins. */
type Watch = (run: Run) => unknown

export interface TestRuns {
  install(manifest: BuildInfoManifest, mode?: InstallMode['t'], watch?: Watch): Promise<Run>
  /** Continues with what is in the folder, like a hub after a restart. */
  resume(buildId: string, watch?: Watch): Promise<Run>
  close(): Promise<void>
}

export interface RunsOptions {
  control: Control
  namespace: string
  apiParam: APIParam
  session: Session
  clock?: Clock
  /** Determines how outdated the progress record on disk may get. */
  progressClock?: Clock
  keepsLog?: boolean
  /** Replaces some of the usual parameters of an install. */
  params?: Partial<InstallParams>
}

export function makeTestRuns(options: RunsOptions): TestRuns {
  const { control, namespace, apiParam, session, clock = makeInstallClock(), progressClock = clock } = options
  const checksums = makeChecksums()
  const blockFetcher = makeBlockFetcher()
  let progressCache = makeProgressCache({ clock: progressClock })

  function start(buildId: string, watch: Watch): Run {
    const controller = new InstallController(control.controlId, {
      namespace,
      buildId,
      clock,
      platform: process.platform,
      fetch,
      blockFetcher,
      checksums,
      speedLimitState: makeSpeedLimitState(clock),
      apiParamUnauthorized: { urls: apiParam.urls },
      asyncSessionGet: () => Promise.resolve(session),
      onUnauthorized: () => Promise.resolve(),
      libsBindingsStore: { cloneDiffer: () => makeBuildInfoDifferBinding([process.execPath, differ]) },
      progressCache,
      ...options.params,
    })
    const run: Run = { controller, told: [], log: [], phases: new Set(), isFinished: false }
    controller.subscribe('error', (error: ErrorRecord) => {
      if (!controller.checkIfErrorIsIgnorable(error)) run.told.push(error.load.sign)
    })
    controller.subscribe('sync', ({ progress }) => {
      run.phases.add(controller.status)
      void progressCache.sync(control, progress)
    })
    controller.subscribe('hardSync', ({ progress }) => progressCache.hardSync(control, progress))
    controller.subscribe('finished', () => (run.isFinished = true))
    if (options.keepsLog !== false) controller.logger.subscribe('log', (entry) => run.log.push(entry))
    watch(run)
    return run
  }

  async function end(run: Run, { error }: { error: unknown }): Promise<Run> {
    run.controller.cleanUp()
    await progressCache.endWrites(control)
    if (error) throw error
    return run
  }

  async function prepare(manifest: BuildInfoManifest, installMode: InstallMode, watch: Watch) {
    const run = start(manifest.buildId, watch)
    const { controller } = run
    return { run, prepared: await initInstall({ control, controller, manifest, installMode }) }
  }

  async function apply({ run, prepared }: Awaited<ReturnType<typeof prepare>>): Promise<Run> {
    if (!prepared) return end(run, { error: null })
    const { controller } = run
    const { progress: progressFromStorage, dataSource: dataSourceFromStorage } = prepared
    const request = { control, controller, progressFromStorage, dataSourceFromStorage }
    return end(run, await resumeInstall(request))
  }

  return {
    // The manifest of a large build takes much memory. `apply` does not get it, so that it can be freed before the
    // transfer.
    install: (manifest, mode = 'CLEANINSTALL', watch = () => {}) =>
      prepare(manifest, { t: mode } as InstallMode, watch).then(apply),
    async resume(buildId, watch = () => {}) {
      progressCache = makeProgressCache({ clock: progressClock })
      const progressFromStorage = await progressCache.load(control)
      if (!progressFromStorage) throw new Error('There is nothing to resume')
      const run = start(buildId, watch)
      const request = { control, progressFromStorage, dataSourceFromStorage: null }
      return end(run, await resumeInstall({ ...request, controller: run.controller }))
    },
    async close() {
      await checksums.close()
      await blockFetcher.close()
    },
  }
}
