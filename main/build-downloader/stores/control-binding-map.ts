/** What each control holds: its game, version, build and target. */
import path from 'node:path'

import { ControlBindingChannels, ControlBindingCodec } from '../../../shared/installers/control-binding.ts'
import type { ControlBinding } from '../../../shared/installers/control-binding.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import { bindToStorage } from '../../files/list-file.ts'
import type { ListFilePaths } from '../../files/list-file.ts'
import { makeRecordStore } from '../../files/record-store.ts'
import type { RecordStore } from '../../files/record-store.ts'
import { dataDirPaths } from '../../frame/data-folders/data-dir-paths.ts'
import { service } from '../../frame/hub.ts'
import type { Feature } from '../../frame/hub.ts'
import { publishChanges } from './publish-changes.ts'

type Criteria = ControlBinding['criteria']

export interface ControlBindingMap extends Omit<RecordStore<ControlBinding, 'controlId'>, 'find'> {
  getByControlId(controlId: string): ControlBinding | null
  getByControlIds(controlIds: readonly string[]): ControlBinding[]
  listByCriteria(criteria: Criteria): ControlBinding[]
  /** Empties the store without announcing it. */
  removeAll(): void
}

/** Records never match, not even equal ones: only plain values are compared. */
function matches(binding: ControlBinding, criteria: Criteria): boolean {
  return Object.entries(criteria).every(
    ([field, value]) =>
      (value === null || typeof value !== 'object') &&
      Object.hasOwn(binding.criteria, field) &&
      binding.criteria[field] === value,
  )
}

function make(): ControlBindingMap {
  const { find, ...store } = makeRecordStore<ControlBinding, 'controlId'>('controlId')
  const listByCriteria = (criteria: Criteria) =>
    store.getAll().filter((binding) => matches(binding, criteria))

  return {
    ...store,
    add: (binding) => listByCriteria(binding.criteria).length === 0 && store.add(binding),
    getByControlId: find,
    getByControlIds(controlIds) {
      const wanted = new Set(controlIds)
      return store.getAll().filter(({ controlId }) => wanted.has(controlId))
    },
    listByCriteria,
    removeAll: () => store.import([]),
  }
}

export const ControlBindingMapHelper = { make }

function bind(bridge: MainBridge, map: ControlBindingMap): void {
  bridge.bindEndpoints(ControlBindingChannels, {
    add: map.add,
    update: map.update,
    remove: map.remove,
    getAll: map.getAll,
    getByControlId: map.getByControlId,
    getByControlIds: map.getByControlIds,
    listByCriteria: map.listByCriteria,
  })
  publishChanges(bridge, map, ControlBindingChannels.onChange)
}

const createPaths = (dataDirs: { getAppDataDir(): string }): ListFilePaths => ({
  main: () => path.join(dataDirs.getAppDataDir(), 'nbctlmp'),
  backup: () => path.join(dataDirs.getAppDataDir(), 'nbctlmp.bak'),
})

export const controlBindings = service<ControlBindingMap>('control bindings')

export const controlBindingsFeature: Feature = {
  name: 'control bindings',
  channels: [ControlBindingChannels],
  async start(hub) {
    const map = ControlBindingMapHelper.make()
    await bindToStorage(map, ControlBindingCodec, createPaths(hub.use(dataDirPaths)))
    bind(hub.bridge, map)
    hub.provide(controlBindings, map)
  },
}
