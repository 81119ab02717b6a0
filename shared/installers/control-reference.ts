/** Who uses each installed build: a track that the member follows, or a build installed on its own. */
import { channelTable, endpoint } from '../bridge/channels.ts'
import { boolean, list, literal, nullable, optional, record, text, union } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { recordStoreLines } from './store-channels.ts'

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
    /** The control that was used before the running update, or before nobody wanted it any more. */
    old: record({
      controlId: nullable(text),
      /** Once it goes, its whole folder does, whatever else the member keeps in it. */
      isRemoveAll: optional(boolean),
    }),
  },
  'ControlReference',
)
export type ControlReference = TypeOf<typeof ControlReferenceCodec>

export const ControlReferenceChannels = channelTable('/module/control-reference', {
  ...recordStoreLines(ControlReferenceCodec, 'id'),
  getByControlReferenceId: endpoint(text, nullable(ControlReferenceCodec)),
  getByControlId: endpoint(text, list(ControlReferenceCodec)),
  getByTrackId: endpoint(text, nullable(ControlReferenceCodec)),
  getDuplicateByTrackId: endpoint(text, list(ControlReferenceCodec)),
})
