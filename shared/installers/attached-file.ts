import { bareMessage, endpoint } from '../bridge/channels.ts'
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

const PREFIX = '/module/downloadBuildAttachedFile/bridge'

export const BuildAttachedFileChannels = {
  download: endpoint(`${PREFIX}/download`, BuildAttachedFileRequestCodec, nothing),
  /** Sent to the page that asked, like `error`. */
  saveSuccessfully: bareMessage(`${PREFIX}/saveSuccessfully`, nothing),
  error: bareMessage(`${PREFIX}/error`, anything),
}
