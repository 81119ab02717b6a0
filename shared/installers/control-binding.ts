/** What each installed build is: the store that both installers and the page look controls up in. */
import { BuildTargetCodec } from '../api/builds/build-target.ts'
import { anyRecord, list, nullable, number, oneOf, optional, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { recordStoreChannels, storeEndpoint } from './store-channels.ts'

export const ControlBindingCodec = record({ criteria: anyRecord, controlId: text }, 'ControlBinding')
export type ControlBinding = TypeOf<typeof ControlBindingCodec>

/** The criteria that the page writes. The store itself takes any. */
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
      /** Of a plain build's manifest. */
      buildInfoId: optional(text),
    }),
    namespace: optional(text),
  },
  'NimbrelControlBindingCriteria',
)
export type NimbrelControlBindingCriteria = TypeOf<typeof NimbrelControlBindingCriteriaCodec>

const PREFIX = '/module/downloadManagerControlBinding'

export const ControlBindingChannels = {
  ...recordStoreChannels(PREFIX, ControlBindingCodec, 'controlId'),
  getByControlId: storeEndpoint(PREFIX, 'getByControlId', text, nullable(ControlBindingCodec)),
  getByControlIds: storeEndpoint(PREFIX, 'getByControlIds', list(text), list(ControlBindingCodec)),
  listByCriteria: storeEndpoint(PREFIX, 'listByCriteria', anyRecord, list(ControlBindingCodec)),
}
