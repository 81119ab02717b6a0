import type { MessagePort } from 'node:worker_threads'

export interface ChecksumJob {
  file: string
  /** Reads only this many bytes; the whole file if undefined. */
  lengthBytes?: number | undefined
  /** Computes no digest, only writes the file's bytes to disk for good. */
  isFlushOnly?: boolean | undefined
  /** Makes sure that the bytes survive a power failure. */
  isFlushed?: boolean | undefined
  reportEveryBytes: number
  /** Any value except 0 at index 0 cancels the job. */
  cancelled: Int32Array
  /** For a file that is still being written: how many bytes at its start can be read already. */
  available?: BigInt64Array | undefined
}

export type ChecksumReply =
  | { kind: 'progress'; bytes: number }
  | { kind: 'done'; digest: string; bytes: number; changedMs: number }
  | Failed

type Failed = { kind: 'failed'; code: string }
type Found = { digest: string; bytes: number }

/**
 * Runs in its own thread. It is started from its source text, so that a bundled hub needs no separate script file. It
 * must therefore not use anything from outside this function.
 */
export function runChecksumWorker(): void {
  const fs = process.getBuiltinModule('node:fs')
  const { createHash } = process.getBuiltinModule('node:crypto')
  const port = process.getBuiltinModule('node:worker_threads').parentPort as MessagePort
  const buffer = Buffer.allocUnsafeSlow(1 << 20)

  /** Returns how far the file can be read. Blocks until there is more to read, or until the job is cancelled. */
  function waitForBytes({ available, cancelled }: ChecksumJob, bytes: number): number {
    if (!available) return Infinity
    for (;;) {
      const known = Atomics.load(available, 0)
      if (known > bytes || Atomics.load(cancelled, 0) !== 0) return Number(known)
      Atomics.wait(available, 0, known)
    }
  }

  function digestOf(handle: number, job: ChecksumJob): Found | Failed {
    const hash = createHash('sha256')
    const lengthBytes = job.lengthBytes ?? Infinity
    let bytes = 0
    let reported = 0
    while (bytes < lengthBytes) {
      const readable = Math.min(lengthBytes, waitForBytes(job, bytes))
      if (Atomics.load(job.cancelled, 0) !== 0) return { kind: 'failed', code: 'ABORT_ERR' }
      const read = fs.readSync(handle, buffer, 0, Math.min(buffer.length, readable - bytes), bytes)
      if (read === 0) break
      hash.update(read === buffer.length ? buffer : buffer.subarray(0, read))
      bytes += read
      if (bytes - reported >= job.reportEveryBytes) {
        port.postMessage({ kind: 'progress', bytes })
        reported = bytes
      }
    }
    return { digest: hash.digest('hex'), bytes }
  }

  function run(job: ChecksumJob): ChecksumReply {
    const handle = fs.openSync(job.file, job.isFlushed ? 'r+' : 'r')
    try {
      const found = job.isFlushOnly ? { digest: '', bytes: 0 } : digestOf(handle, job)
      if ('kind' in found) return found
      if (job.isFlushed) fs.fdatasyncSync(handle)
      const { mtimeMs, ctimeMs } = fs.fstatSync(handle)
      return { kind: 'done', ...found, changedMs: Math.max(mtimeMs, ctimeMs) }
    } finally {
      fs.closeSync(handle)
    }
  }

  port.on('message', (job: ChecksumJob) => {
    let reply: ChecksumReply
    try {
      reply = run(job)
    } catch (thrown) {
      reply = { kind: 'failed', code: (thrown as NodeJS.ErrnoException).code ?? 'UNKNOWN' }
    }
    port.postMessage(reply)
  })
}
