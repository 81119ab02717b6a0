/** Keeps the records of a store in a file, and in a ".bak" twin where the store has one. */
import { list } from '../../shared/core/codec.ts'
import type { Codec } from '../../shared/core/codec.ts'
import type { BaseAppEvent } from '../../shared/core/events.ts'
import { readJsonFile } from './read-file.ts'
import { writeFileSafely } from './write-file.ts'

export interface ListFilePaths {
  main(): string
  /** A second copy, written after the main file and read when that one is no good. */
  backup?(): string
}

export interface ListStorage<T> {
  /** Null when no file holds a list whose every record is valid. */
  load(): Promise<T[] | null>
  save(records: readonly T[]): void
  /** Resolves once nothing is being written or waiting. */
  settled(): Promise<void>
}

export function createStorage<T>(recordCodec: Codec<T>, { main, backup }: ListFilePaths): ListStorage<T> {
  const files = backup ? [main, backup] : [main]
  let waiting: readonly T[] | null = null
  let pass: Promise<void> | null = null

  async function writeWaiting(): Promise<void> {
    while (waiting) {
      const text = JSON.stringify(waiting, null, 2)
      waiting = null
      // A copy that cannot be written must not keep the next one from being tried.
      for (const file of files) await writeFileSafely(file(), text).catch(() => {})
    }
    pass = null
  }

  return {
    async load() {
      for (const file of files) {
        const content = await readJsonFile(file(), list(recordCodec))
        if (content.state === 'read') return content.value
      }
      return null
    },
    save(records) {
      waiting = records
      pass ??= writeWaiting()
    },
    settled: () => pass ?? Promise.resolve(),
  }
}

export interface StoredRecords<T> {
  // Each kind of store announces something else with its changes; here it only matters that there was one.
  readonly events: Pick<BaseAppEvent<{ change: never }>, 'subscribe'>
  getAll(): T[]
  import(records: readonly T[]): void
}

/** Fills the store from its files, and writes them again after every change from then on. */
export async function bindToStorage<T>(
  store: StoredRecords<T>,
  recordCodec: Codec<T>,
  paths: ListFilePaths,
): Promise<ListStorage<T>> {
  const storage = createStorage(recordCodec, paths)
  const records = await storage.load()
  if (records) store.import(records)
  store.events.subscribe('change', () => storage.save(store.getAll()))
  return storage
}
