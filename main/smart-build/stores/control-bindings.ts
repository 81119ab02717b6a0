/** Every smart build that is installed, being installed or paused. */
import path from 'node:path'

import {
  SmartBuildControlBindingChannels,
  SmartBuildControlBindingCodec,
} from '../../../shared/installers/smart-build-stores.ts'
import type {
  ListByPropsSBControlBinding,
  SmartBuildControlBinding,
} from '../../../shared/installers/smart-build-stores.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import { publishChanges } from '../../build-downloader/stores/publish-changes.ts'
import { bindToStorage } from '../../files/list-file.ts'
import type { ListFilePaths } from '../../files/list-file.ts'
import { makeRecordStore } from '../../files/record-store.ts'
import type { RecordStore } from '../../files/record-store.ts'
import { dataDirPaths } from '../../frame/data-folders/data-dir-paths.ts'
import { service } from '../../frame/hub.ts'
import type { Feature } from '../../frame/hub.ts'

export interface SmartBuildControlBindingMap extends Omit<
  RecordStore<SmartBuildControlBinding, 'id'>,
  'find'
> {
  getById(id: string): SmartBuildControlBinding | null
  listByProps(filter: ListByPropsSBControlBinding): SmartBuildControlBinding[]
}

/** An empty game or version does not narrow the list, but an empty build does. */
function passes(binding: SmartBuildControlBinding, filter: ListByPropsSBControlBinding): boolean {
  return (
    (!filter.gameId || filter.gameId === binding.gameId) &&
    (!filter.gameVersionId || filter.gameVersionId === binding.gameVersionId) &&
    (filter.buildId === undefined || filter.buildId === binding.buildId)
  )
}

function make(): SmartBuildControlBindingMap {
  const { find, ...store } = makeRecordStore<SmartBuildControlBinding, 'id'>('id')
  return {
    ...store,
    getById: find,
    listByProps: (filter) => store.getAll().filter((binding) => passes(binding, filter)),
  }
}

export const SmartBuildControlBindingMapHelper = { make }

function bind(bridge: MainBridge, map: SmartBuildControlBindingMap): void {
  bridge.bindEndpoints(SmartBuildControlBindingChannels, {
    add: map.add,
    update: map.update,
    remove: map.remove,
    getAll: map.getAll,
    getById: map.getById,
    listByProps: map.listByProps,
  })
  publishChanges(bridge, map, SmartBuildControlBindingChannels.onChange)
}

const createPaths = (dataDirs: { getAppDataDir(): string }): ListFilePaths => ({
  main: () => path.join(dataDirs.getAppDataDir(), 'smartbuild-nbctlmp'),
  backup: () => path.join(dataDirs.getAppDataDir(), 'smartbuild-nbctlmp.bak'),
})

export const smartBuildControlBindings = service<SmartBuildControlBindingMap>('smart-build control bindings')

export const smartBuildControlBindingsFeature: Feature = {
  name: 'smart-build control bindings',
  channels: [SmartBuildControlBindingChannels],
  async start(hub) {
    const map = SmartBuildControlBindingMapHelper.make()
    await bindToStorage(map, SmartBuildControlBindingCodec, createPaths(hub.use(dataDirPaths)))
    bind(hub.bridge, map)
    hub.provide(smartBuildControlBindings, map)
  },
}
