/** Every smart build that is installed, being installed or paused. */
import { makeRecordStoreFeature } from '../../build-downloader/stores/stores.ts'
import {
  SmartBuildControlBindingChannels,
  SmartBuildControlBindingCodec,
} from '../../../shared/installers/smart-build-stores.ts'
import type {
  ListByPropsSBControlBinding,
  SmartBuildControlBinding,
} from '../../../shared/installers/smart-build-stores.ts'
import { makeRecordStore } from '../../files/record-store.ts'
import type { RecordStore } from '../../files/record-store.ts'
import type { StoreFile } from '../../files/store-file.ts'
import { service } from '../../frame/hub.ts'

export interface SmartBuildControlBindingMap extends Omit<
  RecordStore<SmartBuildControlBinding, 'id'>,
  'find'
> {
  getById(id: string): SmartBuildControlBinding | null
  listByProps(filter: ListByPropsSBControlBinding): SmartBuildControlBinding[]
}

/** An empty game or version in the filter is ignored, but an empty build is not. */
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

export type StoredControlBindings = SmartBuildControlBindingMap & Pick<StoreFile<never>, 'settled'>

export const smartBuildControlBindings = service<StoredControlBindings>('smart-build control bindings')

export const smartBuildControlBindingsFeature = makeRecordStoreFeature({
  name: 'smart-build control bindings',
  channels: SmartBuildControlBindingChannels,
  recordCodec: SmartBuildControlBindingCodec,
  fileName: 'smartbuild-nbctlmp',
  make,
  service: smartBuildControlBindings,
})
