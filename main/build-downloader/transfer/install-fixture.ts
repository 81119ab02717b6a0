/** Real installs for tests: a sample studio, a folder on disk, and a clock on which waits pass quickly. */
import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { fetchBuildInfoManifest } from '../../../shared/api/build-info/operations.ts'
import type { BuildInfoManifest } from '../../../shared/api/build-info/records.ts'
import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { InstallMode } from '../../../shared/installers/install-mode.ts'
import type { Progress } from '../../../shared/installers/progress.ts'
import { readAll } from '../../../studio/content/content.ts'
import { startStudio } from '../../../studio/studio.ts'
import type { SampleBuild, Studio } from '../../../studio/studio.ts'
import { loadProgress } from '../stores/control-files.ts'
import { makeProgressCache } from '../stores/progress-cache.ts'
import { makeBlockFetcher } from './block-fetcher.ts'
import { makeChecksums } from './checksums.ts'
import { makeBuildInfoDifferBinding } from './differ.ts'
import { initInstall, resumeInstall } from './install.ts'
import { InstallController } from './install-controller.ts'
import type { InstallParams } from './install-controller.ts'
import type { InstallLogEntry } from './install-logger.ts'
import { makeSpeedLimitState } from './speed-limit.ts'

/**
 * Handed to the differ binding along with `process.execPath`, so Node itself runs the script.
 */
const differ = path.join(import.meta.dirname, '../../../test/tools/differ/differ.ts')

/** Real input and output needs real time, but no wait needs to be lived through. */
export const hurriedClock = (factor = 200): Clock => ({
  // Both methods have to use the same factor, or a wait would not last as long as the clock says.
  // At 200, a wait of 4000 ms takes 20 ms, and `now` moves on by 4000 in that time.
  now: () => Date.now() * factor,
  after: (ms, run) => systemClock.after(ms / factor, run),
})

/**
 * Filled by the listeners of `startRun` while the install goes on, so a test can look at it before
 * the run ends.
 */
export interface Run {
  controller: InstallController
  errors: ErrorRecord[]
  /** Signs of the errors that a member would be told of. */
  told: string[]
  log: InstallLogEntry[]
  /**
   * The controller's status at each `sync`. A status that comes and goes between two of them is
   * missing here.
   */
  phases: Set<string>
  isFinished: boolean
}

/**
 * One folder and one control for all runs, so each run finds on disk what the earlier ones left.
 */
export interface InstallFixture {
  studio: Studio
  control: Control
  /** Takes the place of what installs usually get. */
  params: Partial<InstallParams>
  manifestOf(build: SampleBuild): Promise<BuildInfoManifest>
  /** A controller as the download manager would wire it. */
  startRun(build: SampleBuild): Run
  /**
   * `change` is called once the controller is wired but before the engine starts. There a test can
   * subscribe to events or replace params.
   */
  install(build: SampleBuild, mode?: InstallMode['t'], change?: (run: Run) => unknown): Promise<Run>
  /** Takes up what the files in the folder say, as a hub does that has started anew. */
  resume(build: SampleBuild, change?: (run: Run) => unknown): Promise<Run>
  storedProgress(): Promise<Progress>
  /** The paths in the folder, without the hub's own files. */
  filesOnDisk(): Promise<string[]>
  /** By path: what differs from the build. Empty when every byte is right. */
  differences(build: SampleBuild): Promise<string[]>
  pathOf(file: string): string
  close(): Promise<void>
}

export async function makeInstallFixture(): Promise<InstallFixture> {
  const studio = await startStudio({ clock: hurriedClock() })
  studio.world.member('Ada Brandt', 'admin')
  const folder = await mkdtemp(path.join(tmpdir(), 'install-'))
  const control: Control = { controlId: 'control-1', appDirectory: path.join(folder, 'game') }
  // Not the same object as the studio's clock, but in step with it: both multiply the same
  // `Date.now()` by 200.
  const clock = hurriedClock()
  const checksums = makeChecksums({ workers: 2 })
  const blockFetcher = makeBlockFetcher()
  const { namespace } = studio.world
  // Replaced by `resume`. The listeners of a run look the variable up at each event, so they write
  // to whichever cache is current.
  let progressCache = makeProgressCache({ clock })

  const fixture: InstallFixture = {
    studio,
    control,
    params: {},
    async manifestOf({ content }) {
      const apiParam = studio.apiParam()
      const { gameId: appId, displayVersion: version } = content
      const manifest = await fetchBuildInfoManifest({ apiParam, namespace, appId, version })
      if (isLeft(manifest)) throw new Error(JSON.stringify(manifest.left))
      return manifest.right
    },
    // The controller's speed loops run from its creation until it is deactivated, so whoever calls
    // this directly has to stop it or call `cleanUp`.
    startRun({ content }) {
      const controller = new InstallController(control.controlId, {
        namespace,
        buildId: content.infoId,
        clock,
        platform: process.platform,
        fetch,
        blockFetcher,
        checksums,
        speedLimitState: makeSpeedLimitState(clock),
        apiParamUnauthorized: { urls: studio.apiParam().urls },
        asyncSessionGet: () => Promise.resolve(studio.signIn()),
        onUnauthorized: () => Promise.resolve(),
        libsBindingsStore: { cloneDiffer: () => makeBuildInfoDifferBinding(process.execPath, differ) },
        progressCache,
        ...fixture.params,
      })
      const run: Run = { controller, errors: [], told: [], log: [], phases: new Set(), isFinished: false }
      controller.subscribe('error', (error) => {
        run.errors.push(error)
        // A deliberate stop, for example, is in `errors` but not in `told`.
        if (!controller.checkIfErrorIsIgnorable(error)) run.told.push(error.load.sign)
      })
      // Nobody waits for this write. That is why `resume` and `close` first call `endWrites`.
      controller.subscribe('sync', ({ control: synced, progress }) => {
        run.phases.add(controller.status)
        void progressCache.sync(synced, progress)
      })
      // The promise has to be returned: the engine awaits it and looks for an `error` in its
      // result before it goes on.
      controller.subscribe('hardSync', ({ control: synced, progress }) =>
        progressCache.hardSync(synced, progress),
      )
      controller.subscribe('finished', () => (run.isFinished = true))
      controller.logger.subscribe('log', (entry) => run.log.push(entry))
      return run
    },
    async install(build, mode = 'CLEANINSTALL', change = () => {}) {
      const run = fixture.startRun(build)
      const { controller } = run
      change(run)
      const manifest = await fixture.manifestOf(build)
      const installMode = { t: mode } as InstallMode
      const prepared = await initInstall({ control, controller, manifest, installMode })
      // Without a prepared install there is nothing to resume. The run is then returned with
      // `isFinished` still false, and nothing is thrown.
      if (prepared) {
        const { progress, dataSource } = prepared
        const request = { control, progressFromStorage: progress, dataSourceFromStorage: dataSource }
        rethrow(await resumeInstall({ ...request, controller }))
      }
      // Deactivates the controller, which ends its speed loops and aborts its signal.
      controller.cleanUp()
      return run
    },
    async resume(build, change = () => {}) {
      // The order matters: writes of the earlier run have to be on disk before a new cache, which
      // knows nothing of that run, loads the record.
      await progressCache.endWrites(control)
      progressCache = makeProgressCache({ clock })
      const progressFromStorage = await progressCache.load(control)
      if (!progressFromStorage) throw new Error('There is nothing to resume')
      const run = fixture.startRun(build)
      const { controller } = run
      change(run)
      // No data source is passed on from the earlier run, so changes that a test makes to the
      // stored one can take effect.
      rethrow(await resumeInstall({ control, controller, progressFromStorage, dataSourceFromStorage: null }))
      controller.cleanUp()
      return run
    },
    // Reads the control's files and not the cache, so a `sync` that is not yet written does not
    // show.
    async storedProgress() {
      const { value } = await loadProgress(control)
      if (!value) throw new Error('There is no progress record')
      return value
    },
    // Folders are left out, so an empty one goes unnoticed. Rejects if the build's folder does not
    // exist.
    async filesOnDisk() {
      const entries = await readdir(control.appDirectory, { recursive: true, withFileTypes: true })
      const files = entries.filter((entry) => !entry.isDirectory())
      return files
        .map((entry) => path.relative(control.appDirectory, path.join(entry.parentPath, entry.name)))
        .filter((file) => !file.startsWith(control.controlId))
        .toSorted()
    },
    // Goes through the files of the build, so surplus files in the folder are not reported;
    // `filesOnDisk` shows those.
    async differences(build) {
      const found: string[] = []
      for (const [file, content] of Object.entries(build.files)) {
        // Any failure to read counts as a missing file, whatever its cause.
        const bytes = await readFile(fixture.pathOf(file)).catch(() => null)
        if (!bytes) found.push(`${file} is missing`)
        else if (!bytes.equals(readAll(content))) found.push(`${file} is wrong`)
      }
      return found
    },
    pathOf: (file) => path.join(control.appDirectory, file),
    async close() {
      // Comes first, so that no late write meets a folder that is being removed.
      await progressCache.endWrites(control)
      await studio.stop()
      await checksums.close()
      await blockFetcher.close()
      await rm(folder, { recursive: true, force: true })
    },
  }
  return fixture
}

/**
 * The engine returns its error as a value. Throwing it makes the test fail at once, while null
 * lets the run go on.
 */
function rethrow({ error }: { error: unknown }): void {
  if (error) throw error
}
