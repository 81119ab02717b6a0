/** Uploads and removes archives that the main process has created for the support team. */
import { channelTable, endpoint } from '../bridge/channels.ts'
import { list, record, text, trusted } from '../core/codec.ts'
import type { Result } from '../core/result.ts'
import type { FetchErrors } from '../request/failures.ts'

export const SupportBundleChannels = channelTable('/module/supportBundle', {
  /** Uploads the file to each of these signed addresses. Only files in the log folder are allowed. */
  upload: endpoint(
    record({ file: text, uploadUrls: list(text) }, 'BundleUpload'),
    trusted<Result<FetchErrors, null>>('BundleUploadResult'),
  ),
  remove: endpoint(text),
})
