/** Runs one install in a separate process, with the log file that the hub writes, and prints what it cost. */
import { readFileSync } from 'node:fs'
import { monitorEventLoopDelay } from 'node:perf_hooks'

import { fetchBuildInfoManifest } from '../../../shared/api/build-info/operations.ts'
import { systemClock } from '../../../shared/core/clock.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { openInstallLog } from '../../../main/build-downloader/manager/install-log.ts'
import { makeTestRuns } from '../../../main/build-downloader/transfer/testing/test-runs.ts'
import { keepHeapSmall } from '../../../main/frame/this-machine.ts'
import type { StudioPlace } from './studio-process.ts'

/**
 * Travels as JSON in the first argument of the process, so it may hold plain data but no
 * functions.
 */
export interface InstallTask {
  place: StudioPlace
  folder: string
  mode: 'CLEANINSTALL' | 'LOCALDIFFCACHE'
}

keepHeapSmall()
const { place, folder, mode } = JSON.parse(process.argv[2]!) as InstallTask
const { namespace, apiParam, build } = place
const manifest = await fetchBuildInfoManifest({ apiParam, namespace, ...build })
if (isLeft(manifest)) throw new Error(JSON.stringify(manifest.left))
const log = await openInstallLog({ folder, clock: systemClock, showSignedUrls: false })
if (isLeft(log)) throw new Error(log.left.load.sign)

const control = { controlId: 'bench', appDirectory: folder }
const runs = makeTestRuns({ ...place, control, clock: systemClock, keepsLog: false })
/**
 * Linux counts in wchar the bytes that the process has passed to write calls, whether or not they
 * have reached the disk. The counter runs from the start of the process, so the cost is the
 * difference between two readings.
 */
const writtenBytes = () => Number(/^wchar:\s+(\d+)/m.exec(readFileSync('/proc/self/io', 'utf8'))?.[1])
const writtenBefore = writtenBytes()
/**
 * Enabled after the manifest has been fetched and the log opened, so that their pauses don't
 * count. The histogram is in nanoseconds, hence the division by 1e6 below.
 */
const loop = monitorEventLoopDelay({ resolution: 5 })
loop.enable()
const start = performance.now()
const run = await runs.install(manifest.right, mode, ({ controller }) => {
  controller.logger.subscribe('log', log.right.write)
})

/**
 * Taken before the log and the runs are closed, so closing them adds nothing to the time or the
 * bytes.
 */
const cost = {
  isFinished: run.isFinished,
  seconds: (performance.now() - start) / 1000,
  longestPauseMs: loop.max / 1e6,
  writtenMB: (writtenBytes() - writtenBefore) / 1e6,
}
export type InstallCost = typeof cost
await log.right.close()
await runs.close()
// The parent parses the whole standard output as JSON, so nothing else in this process may print
// there.
process.stdout.write(`${JSON.stringify(cost)}\n`)
