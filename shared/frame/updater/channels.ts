/** The page's access to the hub's own updates. */
import { channelTable, endpoint, publication } from '../../bridge/channels.ts'
import { boolean, literal, nothing, nullable, number, record, union } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { SelfUpdaterErrorsCodec } from './errors.ts'
import { LatestManifestAvailableCodec, LatestManifestCodec, LatestManifestResultCodec } from './manifest.ts'

export const UpdateStateCodec = union(
  record({ kind: literal('IDLE'), manifestResult: LatestManifestResultCodec }),
  record({ kind: literal('CHECKING_FOR_UPDATE') }),
  record({ kind: literal('UPDATE_NOT_AVAILABLE') }),
  record({ kind: literal('DOWNLOADING_UPDATE'), manifestResult: LatestManifestAvailableCodec }),
  record({ kind: literal('UPDATE_DOWNLOADED'), manifestResult: LatestManifestAvailableCodec }),
)
export type UpdateState = TypeOf<typeof UpdateStateCodec>

/** In bytes. `total` is null if the server doesn't send the size. */
export const SelfUpdateDownloadProgressCodec = record(
  { total: nullable(number), transferred: number },
  'SelfUpdateDownloadProgress',
)
export type SelfUpdateDownloadProgress = TypeOf<typeof SelfUpdateDownloadProgressCodec>

/** A reply of null means that the request was not possible at that moment, or that this build has no updates. */
export const SelfUpdaterChannels = channelTable('/module/selfUpdater', {
  checkSelfUpdater: endpoint(nothing, boolean),
  fetchLatestManifest: endpoint(nothing, nullable(union(LatestManifestCodec, SelfUpdaterErrorsCodec))),
  getSelfUpdaterState: endpoint(nothing, nullable(UpdateStateCodec)),
  checkForUpdate: endpoint(nothing, union(LatestManifestResultCodec, SelfUpdaterErrorsCodec)),
  downloadUpdate: endpoint(nothing, nullable(SelfUpdaterErrorsCodec)),
  cancelUpdate: endpoint(),
  quitAndInstall: endpoint(nothing, nullable(SelfUpdaterErrorsCodec)),
  relaunchApp: endpoint(),
  onStateChange: publication(UpdateStateCodec),
  onDownloadProgress: publication(SelfUpdateDownloadProgressCodec),
  onError: publication(SelfUpdaterErrorsCodec),
})
