/** Writing files so that a crash at any moment leaves either the old content or the new one. */
import { randomUUID } from 'node:crypto'
import { mkdir, open, rename, rm } from 'node:fs/promises'
import path from 'node:path'

import { sleep, systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import { isFullDisk, noRoomEvents } from './no-room.ts'

const HELD_BY_ANOTHER_PROGRAM = new Set(['EPERM', 'EACCES', 'EBUSY'])
const RENAME_ATTEMPTS = 10

/** Of a file or folder. Antivirus and indexers may hold it for a moment on Windows, so it is tried again. */
export async function renamePatiently(from: string, to: string, clock: Clock = systemClock): Promise<void> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await rename(from, to)
    } catch (error) {
      const { code } = error as NodeJS.ErrnoException
      if (process.platform !== 'win32' || !HELD_BY_ANOTHER_PROGRAM.has(code ?? '')) throw error
      if (attempt === RENAME_ATTEMPTS) throw error
      await sleep(50 * attempt, clock)
    }
  }
}

/** Pieces are asked for one after the other while the file is being written. */
export type FileContent = string | Uint8Array | Iterable<string> | AsyncIterable<Uint8Array>

export interface WriteOptions {
  mode?: number
  clock?: Clock
  /** False for files in a folder that may be moved, or go away with its drive: it must not come into being again. */
  makesFolder?: boolean
}

/** Writes beside the file and renames. Creates missing folders. */
export async function writeFileSafely(
  file: string,
  content: FileContent,
  { mode, clock = systemClock, makesFolder = true }: WriteOptions = {},
): Promise<void> {
  const beside = `${file}.${randomUUID().slice(0, 8)}.tmp`
  try {
    if (makesFolder) await mkdir(path.dirname(file), { recursive: true })
    const handle = await open(beside, 'w', mode)
    try {
      await handle.writeFile(content)
      await handle.sync()
    } finally {
      await handle.close()
    }
    await renamePatiently(beside, file, clock)
  } catch (error) {
    await rm(beside, { force: true }).catch(() => {})
    if (isFullDisk(error)) noRoomEvents.emit('noRoom', file)
    throw error
  }
}

export interface FileWriter {
  /** Resolves once this content, or a newer one, is on disk. Rejects when its write failed. */
  write(content: FileContent): Promise<void>
  /** Resolves once nothing is being written or waiting. */
  settled(): Promise<void>
}

/** One write in flight for a file; of those waiting, only the newest is written. */
export function makeFileWriter(file: string, options?: WriteOptions): FileWriter {
  let current: Promise<void> = Promise.resolve()
  let next: { content: FileContent; done: Promise<void> } | undefined

  const write = (content: FileContent): Promise<void> => {
    if (next) {
      next.content = content
      return next.done
    }
    const waiting = { content, done: Promise.resolve() }
    next = waiting
    waiting.done = current
      .catch(() => {})
      .then(() => {
        next = undefined
        return writeFileSafely(file, waiting.content, options)
      })
    current = waiting.done
    return waiting.done
  }
  return { write, settled: () => current.catch(() => {}) }
}
