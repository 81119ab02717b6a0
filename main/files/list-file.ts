/** Keeps the records of a store on disk. */
import { systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import { list } from '../../shared/core/codec.ts'
import type { Codec } from '../../shared/core/codec.ts'
import type { BaseAppEvent } from '../../shared/core/events.ts'
import { makeStoreFile } from './store-file.ts'
import type { StoreFile, StoreFilePaths } from './store-file.ts'

export interface StoredRecords<T> {
  // Stores emit different values with a change. Only the fact that something changed matters here.
  readonly events: Pick<BaseAppEvent<{ change: never }>, 'subscribe'>
  getAll(): T[]
  import(records: readonly T[]): void
}

/** Loads the store from its files, then saves it after every change. */
export async function bindToStorage<T>(
  store: StoredRecords<T>,
  recordCodec: Codec<T>,
  paths: StoreFilePaths,
  clock: Clock = systemClock,
): Promise<Pick<StoreFile<T[]>, 'settled'>> {
  const storage = makeStoreFile(list(recordCodec), paths, clock)
  const records = await storage.load()
  if (records) store.import(records)
  store.events.subscribe('change', () => storage.save(store.getAll()))
  return storage
}
