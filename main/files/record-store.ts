/**
 * The record store: an ordered set of records with a unique key, held in memory. Every read is answered at once;
 * every change is announced, and whoever keeps the records on disk or shows them listens.
 */
import { BaseAppEvent } from '../../shared/core/events.ts'

export class RecordStoreEvents<T> extends BaseAppEvent<{ change: T }> {
  change(value: T): void {
    this.emit('change', value)
  }
}

type Keyed<T, K extends keyof T> = Partial<T> & Pick<T, K>

export interface RecordStore<T, K extends keyof T> {
  readonly events: RecordStoreEvents<T>
  /** False, and nothing changes, when the key is held already. */
  add(record: T): boolean
  /** Replaces the fields that are given, each as a whole. Null when no record has the key. */
  update(change: Keyed<T, K>): T | null
  remove(key: T[K]): T | null
  find(key: T[K]): T | null
  getAll(): T[]
  /** Replaces the whole content without announcing it. */
  import(records: readonly T[]): void
}

export function makeRecordStore<T extends object, K extends keyof T>(
  key: K,
  events: RecordStoreEvents<T> = new RecordStoreEvents(),
): RecordStore<T, K> {
  const records = new Map<T[K], T>()

  return {
    events,
    add(record) {
      if (records.has(record[key])) return false
      records.set(record[key], record)
      events.change(record)
      return true
    },
    update(change) {
      const record = records.get(change[key] as T[K])
      if (!record) return null
      // A field without a value is one that was not given; storing it would spoil the record.
      const given = Object.entries(change).filter(([, value]) => value !== undefined)
      Object.assign(record, Object.fromEntries(given))
      events.change(record)
      return record
    },
    remove(wanted) {
      const record = records.get(wanted)
      if (!record) return null
      records.delete(wanted)
      events.change(record)
      return record
    },
    find: (wanted) => records.get(wanted) ?? null,
    getAll: () => [...records.values()],
    import(replacement) {
      records.clear()
      for (const record of replacement) if (!records.has(record[key])) records.set(record[key], record)
    },
  }
}
