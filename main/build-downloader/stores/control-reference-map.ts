/** Which control each followed track and each single build uses, and which it used before an update. */
import {
  ControlReferenceChannels,
  ControlReferenceCodec,
} from '../../../shared/installers/control-reference.ts'
import type { ControlReference } from '../../../shared/installers/control-reference.ts'
import { makeRecordStore } from '../../files/record-store.ts'
import type { RecordStore } from '../../files/record-store.ts'
import { makeRecordStoreFeature } from './record-store-feature.ts'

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

export const controlReferencesFeature = makeRecordStoreFeature({
  name: 'control references',
  channels: ControlReferenceChannels,
  recordCodec: ControlReferenceCodec,
  fileName: 'nbctRef',
  make,
})
