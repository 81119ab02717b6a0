/** Control references store why a build is installed: the member follows a track, or has installed the single build. */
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
    /** The control id of the current build. */
    controlId: text,
    /** The build that is being replaced or removed. Null when the update or removal has finished. */
    old: record({
      controlId: nullable(text),
      /** Deletes the whole folder, including other files that the member keeps in it. */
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
