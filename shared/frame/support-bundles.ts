/** The page's road for archives that the main process has made for the maker's support. */
import { channelTable, endpoint } from '../bridge/channels.ts'
import { list, record, text, trusted } from '../core/codec.ts'
import type { Result } from '../core/result.ts'
import type { FetchErrors } from '../request/failures.ts'

export const SupportBundleChannels = channelTable('/module/supportBundle', {
  /** Sends the file to each of the signed addresses. Only files of the log folder can be sent. */
  upload: endpoint(
    record({ file: text, uploadUrls: list(text) }, 'BundleUpload'),
    trusted<Result<FetchErrors, null>>('BundleUploadResult'),
  ),
  remove: endpoint(text),
})
