/**
 * The page's copy of a store in the main process. The store only reports that something has changed, so we read it
 * completely each time. Unchanged records stay the same objects, by which all later steps recognise what has changed.
 */
import { replaceEqualDeep } from '@tanstack/react-query'

import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'

interface Store<T> {
  getAll(): Promise<T[]>
  onChange(listener: () => unknown): Unsubscribe
}

interface MirrorOptions<Stored, T extends Stored> {
  store: Store<Stored>
  keyOf(record: Stored): string
  isAdmitted(record: Stored): record is T
}

interface MirrorEvents<T> {
  changeAll: ReadonlyMap<string, T>
  change: null
  ready: null
}

export interface Mirror<T> {
  readonly id: symbol
  readonly events: BaseAppEvent<MirrorEvents<T>>
  /** In the store's order. Null before the first load. */
  data: ReadonlyMap<string, T> | null
  isReady: boolean
  isDestroyed: boolean
  load(): Promise<void>
  getById(key: string): T | null
  destroy(): void
}

export function makeMirror<Stored, T extends Stored>({ store, keyOf, isAdmitted }: MirrorOptions<Stored, T>) {
  const events = new BaseAppEvent<MirrorEvents<T>>()
  const mirror: Mirror<T> = {
    id: Symbol('mirror'),
    events,
    data: null,
    isReady: false,
    isDestroyed: false,
    async load() {
      const records = (await store.getAll()).filter(isAdmitted)
      if (mirror.isDestroyed) return
      const before = mirror.data
      mirror.data = new Map(
        records.map((record) => [keyOf(record), replaceEqualDeep(before?.get(keyOf(record)), record)]),
      )
      events.emit('changeAll', mirror.data)
      events.emit('change', null)
      if (mirror.isReady) return
      mirror.isReady = true
      events.emit('ready', null)
    },
    getById: (key) => mirror.data?.get(key) ?? null,
    destroy() {
      stopFollowing()
      mirror.isDestroyed = true
    },
  }
  const follow = () => void mirror.load().catch(reportTo('[installed] / load'))
  const stopFollowing = store.onChange(follow)
  follow()
  return mirror
}

export interface BuildCriteria {
  controlId?: string
  buildId?: string
  gameId?: string
  gameVersionId?: string
}

const fits = (known: Required<BuildCriteria>, wanted: BuildCriteria): boolean =>
  (Object.keys(known) as (keyof BuildCriteria)[]).every((key) => !wanted[key] || wanted[key] === known[key])

/** Returns the first record that matches all given fields. */
export function findByCriteria<T>(
  { data }: Mirror<T>,
  criteriaOf: (record: T) => Required<BuildCriteria>,
  wanted: BuildCriteria,
): T | null {
  for (const record of data?.values() ?? []) if (fits(criteriaOf(record), wanted)) return record
  return null
}
