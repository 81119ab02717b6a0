import { bareMessage, channelTable, endpoint } from '../bridge/channels.ts'
import { anything, nothing, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

export const BuildAttachedFileRequestCodec = record(
  {
    url: text,
    /** The suggested name in the save dialog. */
    filename: text,
  },
  'BuildAttachedFileRequest',
)
export type BuildAttachedFileRequest = TypeOf<typeof BuildAttachedFileRequestCodec>

export const BuildAttachedFileChannels = channelTable(
  { root: '/module/downloadBuildAttachedFile', messages: 'bridge' },
  {
    download: endpoint(BuildAttachedFileRequestCodec),
    /** `saveSuccessfully` and `error` are sent only to the page that requested the download. */
    saveSuccessfully: bareMessage(nothing),
    error: bareMessage(anything),
  },
)
