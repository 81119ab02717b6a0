/** Runs real installs in tests, from a sample studio into a folder on disk. */
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { fetchBuildInfoManifest } from '../../../../shared/api/build-info/operations.ts'
import type { BuildInfoManifest } from '../../../../shared/api/build-info/records.ts'
import { systemClock } from '../../../../shared/core/clock.ts'
import { isLeft } from '../../../../shared/core/result.ts'
import type { Control } from '../../../../shared/installers/control.ts'
import type { ProgressRecord } from '../../../../shared/installers/progress.ts'
import { readAll } from '../../../../studio/content/content.ts'
import { startStudio } from '../../../../studio/studio.ts'
import type { SampleBuild, Studio } from '../../../../studio/studio.ts'
import { filesIn } from '../../../../test/files-in.ts'
import { loadProgress } from '../../stores/control-files.ts'
import { makeInstallClock, makeTestRuns } from './test-runs.ts'
import type { TestRuns, Run } from './test-runs.ts'

export interface InstallFixture {
  studio: Studio
  control: Control
  manifestOf(build: SampleBuild): Promise<BuildInfoManifest>
  install(build: SampleBuild, ...rest: Tail<Parameters<TestRuns['install']>>): Promise<Run>
  resume(build: SampleBuild, ...rest: Tail<Parameters<TestRuns['resume']>>): Promise<Run>
  storedProgress(): Promise<ProgressRecord>
  /** The paths in the folder, without the hub's own files. */
  filesOnDisk(): Promise<string[]>
  /** The files that are missing or wrong. Empty if every byte is right. */
  differences(build: SampleBuild): Promise<string[]>
  pathOf(file: string): string
  /**
   * Has to be called after each use, or the studio keeps running and the temporary folder stays on
   * disk.
   */
  close(): Promise<void>
}

/**
 * Drops the first parameter and keeps the others. The fixture's methods take a sample build where
 * the runs expect a manifest or a build id, and their other parameters follow the signatures of
 * `TestRuns` by themselves.
 */
type Tail<List extends unknown[]> = List extends [unknown, ...infer Rest] ? Rest : never

export async function makeInstallFixture(): Promise<InstallFixture> {
  // Only waits are shortened, the time of day stays real. Otherwise the session and the signed addresses would expire
  // during an install on a busy machine.
  const studio = await startStudio({ clock: { ...makeInstallClock(), now: systemClock.now } })
  studio.world.member('Ada Brandt', 'admin')
  const folder = await mkdtemp(path.join(tmpdir(), 'install-'))
  // Nothing creates the `game` folder here, just its parent. Keeping it one level down lets
  // `close` remove the parent with everything in it.
  const control: Control = { controlId: 'control-1', appDirectory: path.join(folder, 'game') }
  const { namespace } = studio.world
  const apiParam = studio.apiParam()
  // One object serves all runs of the fixture, so an install and its later resume share the
  // control, the session and the folder.
  const runs = makeTestRuns({ control, namespace, apiParam, session: studio.signIn() })

  const fixture: InstallFixture = {
    studio,
    control,
    async manifestOf({ content }) {
      const { gameId: appId, displayVersion: version } = content
      const manifest = await fetchBuildInfoManifest({ apiParam, namespace, appId, version })
      // Throws instead of returning the failure, so that a test stops here with the reason and not
      // later with a confusing difference.
      if (isLeft(manifest)) throw new Error(JSON.stringify(manifest.left))
      return manifest.right
    },
    install: async (build, ...rest) => runs.install(await fixture.manifestOf(build), ...rest),
    // Passes just the id and fetches no manifest, unlike `install`.
    resume: (build, ...rest) => runs.resume(build.content.infoId, ...rest),
    async storedProgress() {
      // Reads the record again on each call, so a test sees what has been saved and not what a
      // running install holds in memory.
      const { value } = await loadProgress(control)
      if (!value) throw new Error('There is no progress record')
      return value
    },
    async filesOnDisk() {
      const files = await filesIn(control.appDirectory)
      // The hub's files are recognized by the control id at the start of their path. A build file
      // whose path starts with `control-1` would be left out as well.
      return files.filter((file) => !file.startsWith(control.controlId))
    },
    // Goes through the files of the build, not those of the folder, so a surplus file is not
    // reported. Use `filesOnDisk` to find these.
    async differences(build) {
      const found: string[] = []
      for (const [file, content] of Object.entries(build.files)) {
        // Any failure to read counts as missing, for example a folder at the place of the file.
        const bytes = await readFile(fixture.pathOf(file)).catch(() => null)
        if (!bytes) found.push(`${file} is missing`)
        else if (!bytes.equals(readAll(content))) found.push(`${file} is wrong`)
      }
      return found
    },
    pathOf: (file) => path.join(control.appDirectory, file),
    async close() {
      // The runs are closed first, because they use both the studio and the folder, which are
      // taken away afterwards.
      await runs.close()
      await studio.stop()
      await rm(folder, { recursive: true, force: true })
    },
  }
  return fixture
}
