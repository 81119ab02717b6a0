/** A store with one record per control. Each report about a control creates, completes or replaces its record. */
import { BaseAppEvent } from '../../shared/core/events.ts'
import { findCutOff } from '../frame/logs/logs.ts'

export class ControlKeyedStoreEvents<T> extends BaseAppEvent<{ change: T[] }> {
  change(records: T[]): void {
    this.emit('change', records)
  }
}

export interface ControlKeyedStore<T, Report> {
  readonly events: ControlKeyedStoreEvents<T>
  addOrUpdate(report: Report): void
  getByControlId(controlId: string): T | null
  /** In the order in which the controls were first seen. */
  getAll(): T[]
  /** Replaces the whole content without emitting a change. */
  import(records: readonly T[]): void
  /** Emits a change with the current records, so that the file is written again. */
  syncDirectory(): void
}

export function makeControlKeyedStore<T extends { controlId: string }, Report extends { controlId: string }>(
  merge: (report: Report, known: T | null) => T,
  events: ControlKeyedStoreEvents<T> = new ControlKeyedStoreEvents(),
): ControlKeyedStore<T, Report> {
  const records = new Map<string, T>()
  const getAll = () => [...records.values()]

  return {
    events,
    addOrUpdate(report) {
      records.set(report.controlId, merge(report, records.get(report.controlId) ?? null))
      events.change(getAll())
    },
    getByControlId: (controlId) => records.get(controlId) ?? null,
    getAll,
    import(replacement) {
      records.clear()
      for (const record of replacement) records.set(record.controlId, record)
    },
    syncDirectory: () => events.change(getAll()),
  }
}

/** For stores whose records outlive their builds. Records of removed builds are deleted at the same age as logs. */
export function forgetLongRemoved<T extends { controlId: string; datetime: string }>(
  store: Pick<ControlKeyedStore<T, never>, 'getAll' | 'import'>,
  { now, isRemoved }: { now: number; isRemoved(record: T): boolean },
): void {
  const cutOff = findCutOff(now)
  store.import(store.getAll().filter((record) => !isRemoved(record) || Date.parse(record.datetime) >= cutOff))
}
