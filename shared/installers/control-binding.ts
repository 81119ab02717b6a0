/** Control bindings store which build each control id stands for. Both installers and the page look builds up here. */
import { BuildTargetCodec } from '../api/builds/build-target.ts'
import { channelTable, endpoint } from '../bridge/channels.ts'
import { anyRecord, list, nullable, number, oneOf, optional, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { recordStoreLines } from './store-channels.ts'

export const ControlBindingCodec = record({ criteria: anyRecord, controlId: text }, 'ControlBinding')
export type ControlBinding = TypeOf<typeof ControlBindingCodec>

/** The criteria that the page writes. The store accepts any record. */
export const NimbrelControlBindingCriteriaCodec = record(
  {
    gameId: text,
    gameVersionId: text,
    target: BuildTargetCodec,
    buildId: text,
    /** In milliseconds since 1970. */
    installationDate: number,
    base: record({
      type: oneOf('buildinfo', 'smartbuild'),
      /** The `buildId` of a plain build's manifest. */
      buildInfoId: optional(text),
    }),
    namespace: optional(text),
  },
  'NimbrelControlBindingCriteria',
)
export type NimbrelControlBindingCriteria = TypeOf<typeof NimbrelControlBindingCriteriaCodec>

export const ControlBindingChannels = channelTable('/module/downloadManagerControlBinding', {
  ...recordStoreLines(ControlBindingCodec, 'controlId'),
  getByControlId: endpoint(text, nullable(ControlBindingCodec)),
  getByControlIds: endpoint(list(text), list(ControlBindingCodec)),
  listByCriteria: endpoint(anyRecord, list(ControlBindingCodec)),
})
