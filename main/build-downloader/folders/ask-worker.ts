import { spawn } from 'node:child_process'

import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isRecord } from '../../../shared/core/codec.ts'
import { runDiskUsageWorker } from '../../../worker/disk-usage.ts'

const LONGEST_ANSWER_MS = 10_000

export interface WorkerOptions {
  moduleFile: string
  clock?: Clock
  source?: string
}

/**
 * Lists all disks in a process of its own, since a network drive that has gone can hold up the module for long.
 * Rejects when the worker fails, ends without an answer, or takes too long.
 */
export async function askDiskUsageWorker({
  moduleFile,
  clock = systemClock,
  source = `(${runDiskUsageWorker.toString()})()`,
}: WorkerOptions): Promise<unknown> {
  const child = spawn(process.execPath, ['-e', source, moduleFile], {
    // Makes the shell's own program a plain Node.
    env: { ...process.env, ELECTRON_RUN_AS_NODE: '1' },
    stdio: ['inherit', 'inherit', 'inherit', 'ipc'],
  })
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
