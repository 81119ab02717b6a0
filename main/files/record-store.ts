/**
 * An ordered set of records with a unique key, held in memory. Every change emits an event, which is how records get
 * saved and shown.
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
  /** Returns false and changes nothing if the key already exists. */
  add(record: T): boolean
  /** Replaces the given fields. Returns null if no record has the key. */
  update(change: Keyed<T, K>): T | null
  remove(key: T[K]): T | null
  find(key: T[K]): T | null
  getAll(): T[]
  /** Replaces the whole content without emitting a change. */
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
      // `undefined` means that the field isn't changed.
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
