/** Which control each followed track and each single build uses, and which it used before an update. */
import path from 'node:path'

import {
  ControlReferenceChannels,
  ControlReferenceCodec,
} from '../../../shared/installers/control-reference.ts'
import type { ControlReference } from '../../../shared/installers/control-reference.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import { bindToStorage } from '../../files/list-file.ts'
import type { ListFilePaths } from '../../files/list-file.ts'
import { makeRecordStore } from '../../files/record-store.ts'
import type { RecordStore } from '../../files/record-store.ts'
import { dataDirPaths } from '../../frame/data-folders/data-dir-paths.ts'
import type { Feature } from '../../frame/hub.ts'
import { publishChanges } from './publish-changes.ts'

export interface ControlReferenceMap extends Omit<RecordStore<ControlReference, 'id'>, 'find'> {
  getByControlReferenceId(id: string): ControlReference | null
  /** Every reference that uses the control now or used it before its running update. */
  getByControlId(controlId: string): ControlReference[]
  /** The oldest one. */
  getByTrackId(trackId: string): ControlReference | null
  getDuplicateByTrackId(trackId: string): ControlReference[]
}

function make(): ControlReferenceMap {
  const { find, ...store } = makeRecordStore<ControlReference, 'id'>('id')
  const getDuplicateByTrackId = (trackId: string) =>
    store
      .getAll()
      .filter(({ referenceUsage }) => referenceUsage.type === 'track' && referenceUsage.trackId === trackId)

  return {
    ...store,
    getByControlReferenceId: find,
    getByControlId: (id) =>
      store.getAll().filter(({ controlId, old }) => controlId === id || old.controlId === id),
    getByTrackId: (trackId) => getDuplicateByTrackId(trackId)[0] ?? null,
    getDuplicateByTrackId,
  }
}

export const ControlReferenceMapHelper = { make }

function bind(bridge: MainBridge, map: ControlReferenceMap): void {
  bridge.bindEndpoints(ControlReferenceChannels, {
    add: map.add,
    update: map.update,
    remove: map.remove,
    getAll: map.getAll,
    getByControlReferenceId: map.getByControlReferenceId,
    getByControlId: map.getByControlId,
    getByTrackId: map.getByTrackId,
    getDuplicateByTrackId: map.getDuplicateByTrackId,
  })
  publishChanges(bridge, map, ControlReferenceChannels.onChange)
}

const createPaths = (dataDirs: { getAppDataDir(): string }): ListFilePaths => ({
  main: () => path.join(dataDirs.getAppDataDir(), 'nbctRef'),
  backup: () => path.join(dataDirs.getAppDataDir(), 'nbctRef.bak'),
})

export const controlReferencesFeature: Feature = {
  name: 'control references',
  channels: [ControlReferenceChannels],
  async start(hub) {
    const map = ControlReferenceMapHelper.make()
    await bindToStorage(map, ControlReferenceCodec, createPaths(hub.use(dataDirPaths)))
    bind(hub.bridge, map)
  },
}
