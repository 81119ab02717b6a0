/**
 * What a store keeps in memory, in a file and, where the store has one, in a ".bak" twin. A file that could not be
 * used at the start is set aside before anything is written over it; a save that fails is tried again.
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
  /** A second copy, written after the main file and read when that one is no good. */
  backup?(): string
}

export interface StoreFile<T> {
  /** Null when no file holds a valid value. */
  load(): Promise<T | null>
  save(value: T): void
  /** Resolves once everything is on disk, or at least was tried to be. */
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
      // A copy that cannot be written must not keep the next one from being tried.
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
      // An empty file is what a crash of the whole machine leaves.
      isUnusable =
        content.state === 'unreadable' || (content.state === 'invalid' && content.fault !== 'empty')
      if (isUnusable) report('load', content)
      return null
    },
    /** False when it has failed. */
    async write(text: string): Promise<boolean> {
      const file = fileOf()
      try {
        if (isUnusable) report('setAside', { aside: await setAside(file) })
        isUnusable = false
        await writeFileSafely(file, text, { clock })
        hasFailed = false
      } catch (error) {
        // The next attempts fail in the same way.
        if (!hasFailed) report('save', { error })
        hasFailed = true
      }
      return !hasFailed
    },
  }
}
