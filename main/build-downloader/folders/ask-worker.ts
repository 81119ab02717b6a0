import { fork } from 'node:child_process'
import { fileURLToPath } from 'node:url'

import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isRecord } from '../../../shared/core/codec.ts'

const WORKER = fileURLToPath(new URL('../../../worker/disk-usage.ts', import.meta.url))
const LONGEST_ANSWER_MS = 10_000

/**
 * Lists all disks in a process of its own, since a network drive that has gone can hold up the module for long.
 * Rejects when the worker fails, ends without an answer, or takes too long.
 */
export async function askDiskUsageWorker({
  clock = systemClock,
  worker = WORKER,
}: { clock?: Clock; worker?: string } = {}): Promise<unknown> {
  const child = fork(worker)
  const { promise, resolve, reject } = Promise.withResolvers<unknown>()
  const stopTimer = clock.after(LONGEST_ANSWER_MS, () =>
    reject(new Error('The disk-usage worker does not answer')),
  )
  child.once('error', reject)
  child.once('exit', () => reject(new Error('The disk-usage worker ended without an answer')))
  child.once('message', (message) => {
    if (isRecord(message) && 'error' in message) reject(new Error(String(message['error'])))
    else if (isRecord(message) && 'results' in message) resolve(message['results'])
    else reject(new Error('Unknown message from child process'))
  })
  child.send('getAllDisksUsage', (failure) => failure && reject(failure))
  try {
    return await promise
  } finally {
    stopTimer()
    child.kill('SIGKILL')
  }
}
