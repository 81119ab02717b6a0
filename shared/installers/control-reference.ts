/** Who uses each installed build: a track that the member follows, or a build installed on its own. */
import { list, literal, nullable, record, text, union } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { recordStoreChannels, storeEndpoint } from './store-channels.ts'

export const ReferenceUsageCodec = union(
  record({ type: literal('track'), trackId: text }),
  record({ type: literal('individual-build'), buildId: text }),
)
export type ReferenceUsage = TypeOf<typeof ReferenceUsageCodec>

export const ControlReferenceCodec = record(
  {
    id: text,
    referenceUsage: ReferenceUsageCodec,
    /** The control that is used now. */
    controlId: text,
    /** The control that was used before the running update. */
    old: record({ controlId: nullable(text) }),
  },
  'ControlReference',
)
export type ControlReference = TypeOf<typeof ControlReferenceCodec>

const PREFIX = '/module/control-reference'

export const ControlReferenceChannels = {
  ...recordStoreChannels(PREFIX, ControlReferenceCodec, 'id'),
  getByControlReferenceId: storeEndpoint(
    PREFIX,
    'getByControlReferenceId',
    text,
    nullable(ControlReferenceCodec),
  ),
  getByControlId: storeEndpoint(PREFIX, 'getByControlId', text, list(ControlReferenceCodec)),
  getByTrackId: storeEndpoint(PREFIX, 'getByTrackId', text, nullable(ControlReferenceCodec)),
  getDuplicateByTrackId: storeEndpoint(PREFIX, 'getDuplicateByTrackId', text, list(ControlReferenceCodec)),
}
