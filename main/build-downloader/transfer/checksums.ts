/** Computes the SHA-256 of files in worker threads, because the event loop must stay free for the page. */
import type { Stats } from 'node:fs'
import { availableParallelism } from 'node:os'
import { Worker } from 'node:worker_threads'

import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { runChecksumWorker } from './checksum-worker.ts'
import type { ChecksumJob, ChecksumReply } from './checksum-worker.ts'

const MOST_WORKERS = 8
/** A flush only waits for the disk, so more workers would not make it faster. */
const FLUSHING_WORKERS = 2
/** A worker that follows a download is blocked until the download ends, so only one in four may do that. */
const WORKERS_FOR_A_FOLLOWER = 4
const REPORT_EVERY_BYTES = 16 * 2 ** 20

export interface ChecksumOptions {
  /** Reads only this many bytes; the whole file if undefined. */
  lengthBytes?: number
  /** Also makes sure that the file's bytes survive a power failure. */
  isFlushed?: boolean
  /** Called now and then, and at the end, with the number of bytes read so far. */
  onBytes?: (bytes: number) => void
  signal?: AbortSignal
}

export interface ChecksumFailure {
  /** The system's error code, or "ABORT_ERR". */
  code: string
}

export interface Checksum {
  /** Lower-case hex. */
  digest: string
  bytes: number
  /** When the file was last changed, as in `lastChangeOf`. */
  changedMs: number
}

/** Also looks at the ctime, because a program can change a file and then reset its mtime. */
export const lastChangeOf = ({ mtimeMs, ctimeMs }: Pick<Stats, 'mtimeMs' | 'ctimeMs'>): number =>
  Math.max(mtimeMs, ctimeMs)

export interface FollowedChecksum {
  /** Reports that the first `bytes` bytes of the file are now on disk. */
  advance(bytes: number): void
  cancel(): void
  ended: Promise<Result<ChecksumFailure, Checksum>>
}

export interface Checksums {
  /** Waits for a free worker. Reads as many files at the same time as the machine has processors, up to 8. */
  digest(file: string, options?: ChecksumOptions): Promise<Result<ChecksumFailure, Checksum>>
  /** Reads a file while it is being written. Null if no more workers can be spared for that. */
  follow(file: string, options: { lengthBytes: number; signal: AbortSignal }): FollowedChecksum | null
  /** Makes sure that the file's bytes survive a power failure. */
  flush(file: string): Promise<Result<ChecksumFailure, Pick<Checksum, 'changedMs'>>>
  close(): Promise<void>
}

type End = Exclude<ChecksumReply, { kind: 'progress' }>

interface Task {
  job: ChecksumJob
  onBytes?: ((bytes: number) => void) | undefined
  done: (reply: End) => void
}

/** A worker and its current task. */
interface Reader {
  worker: Worker
  task: Task | null
}

export function makeChecksums({
  workers: limit = Math.min(MOST_WORKERS, availableParallelism()),
} = {}): Checksums {
  const readers = new Set<Reader>()
  const idle: Reader[] = []
  const waiting: Task[] = []
  let firstWaiting = 0
  /** Number of workers that follow a file during its download. They are not available for other files until it ends. */
  let followers = 0

  function startReader(): Reader {
    const worker = new Worker(`(${runChecksumWorker.toString()})()`, { eval: true, name: 'checksums' })
    const reader: Reader = { worker, task: null }
    const end = (reply: End) => {
      const { task } = reader
      reader.task = null
      task?.done(reply)
      runNext()
    }
    const lose = (code: string) => {
      readers.delete(reader)
      if (idle.includes(reader)) idle.splice(idle.indexOf(reader), 1)
      end({ kind: 'failed', code })
    }
    worker.on('message', (reply: ChecksumReply) => {
      if (reply.kind === 'progress') return reader.task?.onBytes?.(reply.bytes)
      // An idle worker must not keep the hub's process running.
      worker.unref()
      idle.push(reader)
      end(reply)
    })
    worker.on('error', () => lose('WORKER_FAILED'))
    worker.on('exit', () => lose('WORKER_ENDED'))
    readers.add(reader)
    return reader
  }

  function runNext(): void {
    while (firstWaiting < waiting.length) {
      const task = waiting[firstWaiting]!
      const mostReaders = task.job.isFlushOnly ? Math.min(limit, FLUSHING_WORKERS + followers) : limit
      if (idle.length === 0 && readers.size >= mostReaders) return
      const reader = idle.pop() ?? startReader()
      reader.task = task
      firstWaiting += 1
      reader.worker.ref()
      reader.worker.postMessage(reader.task.job)
    }
    waiting.length = 0
    firstWaiting = 0
  }

  const submit = (job: ChecksumJob, onBytes?: (bytes: number) => void) =>
    new Promise<End>((done) => {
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
      if (reply.kind === 'done') onBytes?.(reply.bytes)
      return toResult(reply)
    },
    follow(file, { lengthBytes, signal }) {
      // A signal that was already aborted fires no event, so the worker would wait forever.
      if (signal.aborted || (followers + 1) * WORKERS_FOR_A_FOLLOWER > limit) return null
      followers += 1
      const cancelled = new Int32Array(new SharedArrayBuffer(4))
      const available = new BigInt64Array(new SharedArrayBuffer(8))
      const cancel = () => {
        Atomics.store(cancelled, 0, 1)
        // The worker wakes up only when this number changes.
        Atomics.store(available, 0, -1n)
        Atomics.notify(available, 0)
      }
      signal.addEventListener('abort', cancel)
      const job = { file, lengthBytes, isFlushed: true, cancelled, available, reportEveryBytes: Infinity }
      const ended = submit(job).then((reply) => {
        followers -= 1
        signal.removeEventListener('abort', cancel)
        return toResult(reply)
      })
      return {
        ended,
        cancel,
        advance(bytes) {
          Atomics.store(available, 0, BigInt(bytes))
          Atomics.notify(available, 0)
        },
      }
    },
    async flush(file) {
      const cancelled = new Int32Array(1)
      const job = { file, isFlushOnly: true, isFlushed: true, cancelled, reportEveryBytes: Infinity }
      const reply = await submit(job)
      return reply.kind === 'failed' ? left({ code: reply.code }) : right({ changedMs: reply.changedMs })
    },
    async close() {
      await Promise.all([...readers].map(({ worker }) => worker.terminate()))
    },
  }
}

function toResult(reply: End): Result<ChecksumFailure, Checksum> {
  if (reply.kind === 'failed') return left({ code: reply.code })
  const { digest, bytes, changedMs } = reply
  return right({ digest, bytes, changedMs })
}
