/**
 * Saves the content of a store to a file and, for some stores, to a second ".bak" file. A file that couldn't be read
 * at the start is renamed before the first save, so that its content isn't lost. Failed saves are retried.
 */
import { systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import type { Codec } from '../../shared/core/codec.ts'
import { partLog } from '../frame/logs/scoped-log.ts'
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
  const copies = (backup ? [main, backup] : [main]).map((file) => makeCopy(file, codec, clock))
  let newest: T | undefined
  let isWaiting = false
  let pass: Promise<void> | null = null
  let stopRetry = () => {}

  async function writeWaiting(): Promise<void> {
    stopRetry()
    let isComplete = true
    while (isWaiting) {
      isWaiting = false
      isComplete = true
      const text = JSON.stringify(newest, null, 2)
      // Write the other copy even if this one fails.
      for (const copy of copies) isComplete = (await copy.write(text)) && isComplete
    }
    pass = null
    if (isComplete) return
    isWaiting = true
    stopRetry = clock.after(RETRY_MS, () => void writeAll())
  }
  const writeAll = () => (pass ??= writeWaiting())

  return {
    async load() {
      for (const copy of copies) {
        const value = await copy.read()
        if (value !== null) return value
      }
      return null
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
    /** Returns false if the write failed. */
    async write(text: string): Promise<boolean> {
      const file = fileOf()
      try {
        if (isUnusable) report('setAside', { aside: await setAside(file) })
        isUnusable = false
        await writeFileSafely(file, text, { clock })
        hasFailed = false
      } catch (error) {
        // Log only the first failure, because the retries fail for the same reason.
        if (!hasFailed) report('save', { error })
        hasFailed = true
      }
      return !hasFailed
    },
  }
}
