/** Which build each control has: its game, version, build and target. */
import { ControlBindingChannels, ControlBindingCodec } from '../../../shared/installers/control-binding.ts'
import type { ControlBinding } from '../../../shared/installers/control-binding.ts'
import { makeRecordStore } from '../../files/record-store.ts'
import type { RecordStore } from '../../files/record-store.ts'
import { service } from '../../frame/hub.ts'
import { makeRecordStoreFeature } from './record-store-feature.ts'

type Criteria = ControlBinding['criteria']

export interface ControlBindingMap extends Omit<RecordStore<ControlBinding, 'controlId'>, 'find'> {
  getByControlId(controlId: string): ControlBinding | null
  getByControlIds(controlIds: readonly string[]): ControlBinding[]
  listByCriteria(criteria: Criteria): ControlBinding[]
  /** Empties the store without announcing it. */
  removeAll(): void
}

/** Compares only plain values. A criterion that is an object never matches, not even an equal one. */
function matches(binding: ControlBinding, criteria: Criteria): boolean {
  // The criteria may name fewer fields than the binding has, and empty criteria match every
  // binding. Without `Object.hasOwn`, a criterion that is undefined would match a binding that
  // lacks the field.
  return Object.entries(criteria).every(
    ([field, value]) =>
      (value === null || typeof value !== 'object') &&
      Object.hasOwn(binding.criteria, field) &&
      binding.criteria[field] === value,
  )
}

function make(): ControlBindingMap {
  // `find` is taken out of the spread because the map offers it only as `getByControlId`.
  const { find, ...store } = makeRecordStore<ControlBinding, 'controlId'>('controlId')
  const listByCriteria = (criteria: Criteria) =>
    store.getAll().filter((binding) => matches(binding, criteria))

  return {
    ...store,
    // Must come after the spread, to replace the store's own `add`. It returns false if a stored
    // binding already meets the new criteria. The comparison goes one way: a stored `{ a: 1, b: 2
    // }` keeps out a new `{ a: 1 }`, but a stored `{ a: 1 }` does not keep out `{ a: 1, b: 2 }`.
    add: (binding) => listByCriteria(binding.criteria).length === 0 && store.add(binding),
    getByControlId: find,
    // The result has the order of the store, not that of `controlIds`. Unknown ids are left out,
    // and a repeated id adds nothing.
    getByControlIds(controlIds) {
      const wanted = new Set(controlIds)
      return store.getAll().filter(({ controlId }) => wanted.has(controlId))
    },
    listByCriteria,
    removeAll: () => store.import([]),
  }
}

export const ControlBindingMapHelper = { make }

export const controlBindings = service<ControlBindingMap>('control bindings')

export const controlBindingsFeature = makeRecordStoreFeature({
  name: 'control bindings',
  channels: ControlBindingChannels,
  recordCodec: ControlBindingCodec,
  fileName: 'nbctlmp',
  make,
  service: controlBindings,
})
