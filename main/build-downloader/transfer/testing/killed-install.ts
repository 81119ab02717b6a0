/**
 * A program that brings one build into one folder, for tests that kill it on the way. Whatever an earlier run has
 * left there is taken up. Writes a line for every change of the progress record.
 */
import type { BuildInfoManifest } from '../../../../shared/api/build-info/records.ts'
import { systemClock } from '../../../../shared/core/clock.ts'
import { loadProgress } from '../../stores/control-files.ts'
import { makeInstallClock, makeTestRuns } from './test-runs.ts'
import type { Run, RunsOptions } from './test-runs.ts'

export interface KilledInstall extends Pick<RunsOptions, 'control' | 'namespace' | 'apiParam' | 'session'> {
  manifest: BuildInfoManifest
  mode: 'CLEANINSTALL' | 'LOCALDIFFCACHE'
  /** The record on disk is as old as it can be. */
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
