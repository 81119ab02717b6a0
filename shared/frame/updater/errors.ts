import { anything, number, record, text, union } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../../core/errors.ts'

export const CheckUpdate4xxError = makeSerializableErrorCodec('CheckUpdate4xxError', number)
export const CheckUpdate5xxError = makeSerializableErrorCodec('CheckUpdate5xxError', number)
export const CheckUpdateNetworkError = makeSerializableErrorCodec('CheckUpdateNetworkError', anything)
export const CheckUpdateUnknownError = makeSerializableErrorCodec('CheckUpdateUnknownError', anything)
export const CheckUpdateInvalidLatestManifestError = makeSerializableErrorCodec(
  'CheckUpdateInvalidLatestManifestError',
  anything,
)
export const DownloadUpdate4xxError = makeSerializableErrorCodec('DownloadUpdate4xxError', noData)
export const DownloadUpdate5xxError = makeSerializableErrorCodec('DownloadUpdate5xxError', noData)
export const DownloadUpdateNetworkError = makeSerializableErrorCodec('DownloadUpdateNetworkError', anything)
export const DownloadUpdateUnknownError = makeSerializableErrorCodec('DownloadUpdateUnknownError', noData)
export const DownloadUpdateStreamError = makeSerializableErrorCodec('DownloadUpdateStreamError', noData)
/** Also returned for a cancelled or stuck download, because its file is incomplete. */
export const DownloadUpdateInvalidChecksum = makeSerializableErrorCodec(
  'DownloadUpdateInvalidChecksum',
  noData,
)
export const SelfUpdateURLInvalid = makeSerializableErrorCodec('SelfUpdateURLInvalid', anything)
export const QuitAndUpdateError = makeSerializableErrorCodec(
  'QuitAndUpdateError',
  record({ installerPath: text, exception: anything }),
)

export const SelfUpdaterErrorsCodec = union(
  CheckUpdate4xxError.codec,
  CheckUpdate5xxError.codec,
  CheckUpdateNetworkError.codec,
  CheckUpdateUnknownError.codec,
  CheckUpdateInvalidLatestManifestError.codec,
  DownloadUpdate4xxError.codec,
  DownloadUpdate5xxError.codec,
  DownloadUpdateNetworkError.codec,
  DownloadUpdateUnknownError.codec,
  DownloadUpdateStreamError.codec,
  DownloadUpdateInvalidChecksum.codec,
  SelfUpdateURLInvalid.codec,
  QuitAndUpdateError.codec,
)
export type SelfUpdaterError = TypeOf<typeof SelfUpdaterErrorsCodec>
