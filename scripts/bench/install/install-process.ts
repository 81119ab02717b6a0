/** One install in a process of its own, with the log file that the hub writes, and what it cost. */
import { readFileSync, writeFileSync } from 'node:fs'
import { monitorEventLoopDelay } from 'node:perf_hooks'

import { fetchBuildInfoManifest } from '../../../shared/api/build-info/operations.ts'
import { systemClock } from '../../../shared/core/clock.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { openInstallLog } from '../../../main/build-downloader/manager/install-log.ts'
import { makeInstallRuns } from '../../../main/build-downloader/transfer/test-runs.ts'
import type { StudioPlace } from './studio-process.ts'

export interface InstallTask {
  place: StudioPlace
  folder: string
  mode: 'CLEANINSTALL' | 'LOCALDIFFCACHE'
}

const { place, folder, mode } = JSON.parse(process.argv[2]!) as InstallTask
const { namespace, apiParam, build } = place
async function fetchManifest() {
  const manifest = await fetchBuildInfoManifest({ apiParam, namespace, ...build })
  if (isLeft(manifest)) throw new Error(JSON.stringify(manifest.left))
  return manifest.right
}
const log = await openInstallLog({ folder, clock: systemClock, showSignedUrls: false })
if (isLeft(log)) throw new Error(log.left.load.sign)

const control = { controlId: 'bench', appDirectory: folder }
const runs = makeInstallRuns({ ...place, control, clock: systemClock, keepsLog: false })
const ownFigure = (file: string, name: string) =>
  Number(new RegExp(`^${name}:\\s+(\\d+)`, 'm').exec(readFileSync(`/proc/self/${file}`, 'utf8'))?.[1])
const loop = monitorEventLoopDelay({ resolution: 5 })
loop.enable()
let writtenBefore = 0
let start = 0
let appliedAt = 0
const run = await fetchManifest().then((manifest) => {
  // The hub gets manifests from its page, so fetching one does not count. This begins a new peak.
  writeFileSync('/proc/self/clear_refs', '5')
  writtenBefore = ownFigure('io', 'wchar')
  loop.reset()
  start = performance.now()
  return runs.install(manifest, mode, ({ controller }) => {
    controller.logger.subscribe('log', log.right.write)
    controller.subscribe('syncControl', () => (appliedAt = performance.now()))
  })
})
const end = performance.now()

const cost = {
  isFinished: run.isFinished,
  seconds: (end - start) / 1000,
  preparationSeconds: (appliedAt - start) / 1000,
  longestPauseMs: loop.max / 1e6,
  peakMemoryMB: ownFigure('status', 'VmHWM') / 1024,
  writtenMB: (ownFigure('io', 'wchar') - writtenBefore) / 1e6,
}
export type InstallCost = typeof cost
await log.right.close()
await runs.close()
process.stdout.write(`${JSON.stringify(cost)}\n`)
