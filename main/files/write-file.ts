/** Writes files so that a crash at any moment leaves either the old content or the new one. */
import { randomUUID } from 'node:crypto'
import { mkdir, open, rename, rm } from 'node:fs/promises'
import path from 'node:path'

import { sleep, systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import { isFullDisk, noRoomEvents } from './no-room.ts'

const HELD_BY_ANOTHER_PROGRAM = new Set(['EPERM', 'EACCES', 'EBUSY'])
const RENAME_ATTEMPTS = 10

/**
 * Renames a file or folder. On Windows it retries, because antivirus software and indexers may hold it for a moment.
 */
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

/** Iterables are read piece by piece during the write, which saves memory. */
export type FileContent = string | Uint8Array | Iterable<string> | AsyncIterable<Uint8Array>

export interface WriteOptions {
  mode?: number
  clock?: Clock
  /**
   * Set this to false for a folder that may be moved or disappear with its drive, so that the write doesn't create it
   * again.
   */
  makesFolder?: boolean
}

/** Writes a temporary file in the same folder, then renames it. Creates missing folders by default. */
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
  /** Resolves once this content, or newer content, is on disk. Rejects if the write fails. */
  write(content: FileContent): Promise<void>
  /** Resolves once no write is running or waiting. */
  settled(): Promise<void>
}

/** Runs one write at a time. Of the waiting ones, only the newest is written. */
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
