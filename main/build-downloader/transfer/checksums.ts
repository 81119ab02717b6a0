/** SHA-256 of files, computed beside the main loop, which has to answer the page meanwhile. */
import { availableParallelism } from 'node:os'
import { Worker } from 'node:worker_threads'

import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { runChecksumWorker } from './checksum-worker.ts'
import type { ChecksumJob, ChecksumReply } from './checksum-worker.ts'

const MOST_WORKERS = 8
const REPORT_EVERY_BYTES = 16 * 2 ** 20

export interface ChecksumOptions {
  /** Only this many bytes count; the whole file when absent. */
  lengthBytes?: number
  /** Also makes sure that the file's bytes outlast a power failure. */
  isFlushed?: boolean
  /** Told now and then, and at the end, how many bytes were read so far. */
  onBytes?: (bytes: number) => void
  signal?: AbortSignal
}

export interface ChecksumFailure {
  /** The system's code, or "ABORT_ERR". */
  code: string
}

export interface Checksum {
  /** Lower-case hex. */
  digest: string
  bytes: number
}

export interface Checksums {
  /** Waits for a free worker; as many files as the machine has processors are read side by side. */
  digest(file: string, options?: ChecksumOptions): Promise<Result<ChecksumFailure, Checksum>>
  /** Makes sure that a file's bytes outlast a power failure. */
  flush(file: string): Promise<Result<ChecksumFailure, null>>
  close(): Promise<void>
}

interface Task {
  job: ChecksumJob
  onBytes?: ((bytes: number) => void) | undefined
  done: (reply: Exclude<ChecksumReply, { kind: 'progress' }>) => void
}

export function makeChecksums({
  workers: limit = Math.min(MOST_WORKERS, availableParallelism()),
} = {}): Checksums {
  const idle: Worker[] = []
  const all = new Set<Worker>()
  const waiting: Task[] = []
  let firstWaiting = 0

  function startWorker(): Worker {
    const worker = new Worker(`(${runChecksumWorker.toString()})()`, { eval: true, name: 'checksums' })
    // An idle worker must not keep the hub from ending.
    worker.unref()
    all.add(worker)
    return worker
  }

  function runNext(): void {
    while (firstWaiting < waiting.length && (idle.length > 0 || all.size < limit)) {
      run(idle.pop() ?? startWorker(), waiting[firstWaiting]!)
      firstWaiting += 1
    }
    if (firstWaiting < waiting.length) return
    waiting.length = 0
    firstWaiting = 0
  }

  function run(worker: Worker, task: Task): void {
    const finish = (reply: Exclude<ChecksumReply, { kind: 'progress' }>, isUsable: boolean) => {
      worker.removeAllListeners()
      worker.unref()
      if (isUsable) idle.push(worker)
      else all.delete(worker)
      task.done(reply)
      runNext()
    }
    worker.ref()
    worker.on('message', (reply: ChecksumReply) => {
      if (reply.kind === 'progress') task.onBytes?.(reply.bytes)
      else finish(reply, true)
    })
    worker.once('error', () => finish({ kind: 'failed', code: 'WORKER_FAILED' }, false))
    worker.once('exit', () => finish({ kind: 'failed', code: 'WORKER_ENDED' }, false))
    worker.postMessage(task.job)
  }

  const submit = (job: ChecksumJob, onBytes?: (bytes: number) => void) =>
    new Promise<Exclude<ChecksumReply, { kind: 'progress' }>>((done) => {
      waiting.push({ job, onBytes, done })
      runNext()
    })

  return {
    async digest(file, { lengthBytes, isFlushed, onBytes, signal } = {}) {
      const cancelled = new Int32Array(new SharedArrayBuffer(4))
      const cancel = () => void Atomics.store(cancelled, 0, 1)
      if (signal?.aborted) cancel()
      signal?.addEventListener('abort', cancel)
      const job = { file, lengthBytes, isFlushed, cancelled, reportEveryBytes: REPORT_EVERY_BYTES }
      const reply = await submit(job, onBytes)
      signal?.removeEventListener('abort', cancel)
      if (reply.kind === 'failed') return left({ code: reply.code })
      onBytes?.(reply.bytes)
      return right({ digest: reply.digest, bytes: reply.bytes })
    },
    async flush(file) {
      const cancelled = new Int32Array(1)
      const job = { file, isFlushOnly: true, isFlushed: true, cancelled, reportEveryBytes: Infinity }
      const reply = await submit(job)
      return reply.kind === 'failed' ? left({ code: reply.code }) : right(null)
    },
    async close() {
      await Promise.all([...all].map((worker) => worker.terminate()))
    },
  }
}
