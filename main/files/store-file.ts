/**
 * Saves the content of a store to a file and, for some stores, to a second ".bak" file. A file that couldn't be read
 * at the start is renamed before the first save, so that its content isn't lost. Failed saves are retried.
 */
import { rm } from 'node:fs/promises'

import { systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import type { Codec } from '../../shared/core/codec.ts'
import { partLog } from '../frame/logs/scoped-log.ts'
import { isFullDisk } from './no-room.ts'
import { readJsonFile } from './read-file.ts'
import { setAside } from './set-aside.ts'
import { writeFileSafely } from './write-file.ts'

const log = partLog('storeFile')

const RETRY_MS = 5000

export interface StoreFilePaths {
  main(): string
  /** A second copy. It is written after the main file, and read when the main file is missing or invalid. */
  backup?(): string
}

export interface StoreFile<T> {
  /** Returns null when no copy holds a valid value. */
  load(): Promise<T | null>
  save(value: T): void
  /** Resolves once everything is on disk or at least one attempt to write it has ended. */
  settled(): Promise<void>
}

export function makeStoreFile<T>(
  codec: Codec<T>,
  { main, backup }: StoreFilePaths,
  clock: Clock = systemClock,
): StoreFile<T> {
  const mainCopy = makeCopy(main, codec, clock)
  const backupCopy = backup ? makeCopy(backup, codec, clock) : null
  let newest: T | undefined
  let isWaiting = false
  let pass: Promise<void> | null = null
  let stopRetry = () => {}

  /** Returns false if one of the copies could not be written. */
  async function writeCopies(text: string): Promise<boolean> {
    let end = await mainCopy.write(text)
    // On a full disk the old backup makes room for the new main file, which then makes room for a new backup.
    if (end === 'no room' && backup && (await readJsonFile(main(), codec)).state === 'read') {
      await rm(backup(), { force: true }).catch(() => {})
      end = await mainCopy.write(text)
    }
    // Write the backup even if the main file fails.
    const isBackedUp = !backupCopy || (await backupCopy.write(text)) === 'saved'
    return end === 'saved' && isBackedUp
  }

  async function writeWaiting(): Promise<void> {
    stopRetry()
    let isComplete = true
    while (isWaiting) {
      isWaiting = false
      isComplete = await writeCopies(JSON.stringify(newest, null, 2))
    }
    pass = null
    if (isComplete) return
    isWaiting = true
    stopRetry = clock.after(RETRY_MS, () => void writeAll())
  }
  const writeAll = () => (pass ??= writeWaiting())

  return {
    async load() {
      return (await mainCopy.read()) ?? (await backupCopy?.read()) ?? null
    },
    save(value) {
      newest = value
      isWaiting = true
      void writeAll()
    },
    settled: () => (isWaiting ? writeAll() : (pass ?? Promise.resolve())),
  }
}

function makeCopy<T>(fileOf: () => string, codec: Codec<T>, clock: Clock) {
  let isUnusable = false
  let hasFailed = false
  const report = (step: string, message: object) => log.error(step, { file: fileOf(), ...message })

  return {
    async read(): Promise<T | null> {
      const content = await readJsonFile(fileOf(), codec, { patience: clock })
      if (content.state === 'read') return content.value
      // A crash of the whole machine leaves an empty file, which isn't worth keeping.
      isUnusable =
        content.state === 'unreadable' || (content.state === 'invalid' && content.fault !== 'empty')
      if (isUnusable) report('load', content)
      return null
    },
    async write(text: string): Promise<'saved' | 'no room' | 'failed'> {
      const file = fileOf()
      try {
        if (isUnusable) report('setAside', { aside: await setAside(file) })
        isUnusable = false
        await writeFileSafely(file, text, { clock })
        hasFailed = false
        return 'saved'
      } catch (error) {
        // Log only the first failure, because the retries fail for the same reason.
        if (!hasFailed) report('save', { error })
        hasFailed = true
        return isFullDisk(error) ? 'no room' : 'failed'
      }
    },
  }
}
