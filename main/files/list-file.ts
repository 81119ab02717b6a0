/** Keeps the records of a store in its files. */
import { systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import { list } from '../../shared/core/codec.ts'
import type { Codec } from '../../shared/core/codec.ts'
import type { BaseAppEvent } from '../../shared/core/events.ts'
import { makeStoreFile } from './store-file.ts'
import type { StoreFile, StoreFilePaths } from './store-file.ts'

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
  paths: StoreFilePaths,
  clock: Clock = systemClock,
): Promise<Pick<StoreFile<T[]>, 'settled'>> {
  const storage = makeStoreFile(list(recordCodec), paths, clock)
  const records = await storage.load()
  if (records) store.import(records)
  store.events.subscribe('change', () => storage.save(store.getAll()))
  return storage
}
