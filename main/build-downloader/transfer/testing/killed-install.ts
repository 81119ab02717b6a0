/**
 * A program that installs one build, for tests that kill it on the way. Continues with what an earlier run has left in
 * the folder. Writes a line for every change of the progress record.
 */
import type { BuildInfoManifest } from '../../../../shared/api/build-info/records.ts'
import { systemClock } from '../../../../shared/core/clock.ts'
import { loadProgress } from '../../stores/control-files.ts'
import { makeInstallClock, makeTestRuns } from './test-runs.ts'
import type { Run, RunsOptions } from './test-runs.ts'

export interface KilledInstall extends Pick<RunsOptions, 'control' | 'namespace' | 'apiParam' | 'session'> {
  manifest: BuildInfoManifest
  mode: 'CLEANINSTALL' | 'LOCALDIFFCACHE'
  /** Saves the progress record as rarely as possible, so that it is outdated when the program is killed. */
  isRecordOld: boolean
}

const { manifest, mode, isRecordOld, ...options } = JSON.parse(process.argv[2]!) as KilledInstall
const runs = makeTestRuns({ ...options, progressClock: isRecordOld ? systemClock : makeInstallClock() })
const { value: stored } = await loadProgress(options.control)
const watch = ({ controller }: Run) => {
  controller.subscribe('preparing', () => console.log('preparing'))
  controller.subscribe('sync', () => console.log(controller.status))
}
const canResume = stored?.status === 'installing' && stored.buildId === manifest.buildId
const run = await (canResume ? runs.resume(manifest.buildId, watch) : runs.install(manifest, mode, watch))
console.log(run.isFinished ? 'finished' : `ended with ${run.told.join()}`)
await runs.close()
