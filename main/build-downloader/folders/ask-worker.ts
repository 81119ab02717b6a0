import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isRecord } from '../../../shared/core/codec.ts'
import { runDiskUsageWorker } from '../../../worker/disk-usage.ts'
import type { Shell } from '../../shell/shell.ts'

const LONGEST_ANSWER_MS = 10_000

export interface WorkerOptions {
  moduleFile: string
  startScript: Shell['startScript']
  clock?: Clock
  source?: string
}

/**
 * Lists all disks in a separate process, because a disconnected network drive can block the native module for long.
 * Rejects if the worker fails, ends without a reply or takes too long.
 */
export async function askDiskUsageWorker({
  moduleFile,
  startScript,
  clock = systemClock,
  source = `(${runDiskUsageWorker.toString()})()`,
}: WorkerOptions): Promise<unknown> {
  const worker = startScript(source, [moduleFile])
  const { promise, resolve, reject } = Promise.withResolvers<unknown>()
  const stopTimer = clock.after(LONGEST_ANSWER_MS, () =>
    reject(new Error('The disk-usage worker does not answer')),
  )
  worker.onEnd(() => reject(new Error('The disk-usage worker ended without an answer')))
  worker.onMessage((message) => {
    if (isRecord(message) && 'error' in message) reject(new Error(String(message['error'])))
    else if (isRecord(message) && 'results' in message) resolve(message['results'])
    else reject(new Error('Unknown message from child process'))
  })
  worker.send('getAllDisksUsage')
  try {
    return await promise
  } finally {
    stopTimer()
    worker.kill()
  }
}
