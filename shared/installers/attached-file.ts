import { bareMessage, channelTable, endpoint } from '../bridge/channels.ts'
import { anything, nothing, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

export const BuildAttachedFileRequestCodec = record(
  {
    url: text,
    /** The name that the save dialog proposes. */
    filename: text,
  },
  'BuildAttachedFileRequest',
)
export type BuildAttachedFileRequest = TypeOf<typeof BuildAttachedFileRequestCodec>

export const BuildAttachedFileChannels = channelTable(
  { root: '/module/downloadBuildAttachedFile', messages: 'bridge' },
  {
    download: endpoint(BuildAttachedFileRequestCodec),
    /** Sent to the page that asked, like `error`. */
    saveSuccessfully: bareMessage(nothing),
    error: bareMessage(anything),
  },
)
