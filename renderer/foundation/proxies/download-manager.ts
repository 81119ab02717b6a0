import { DownloadManagerChannels } from '../../../shared/installers/download-manager-channels.ts'
import { DMLoadError } from '../../../shared/installers/store-errors.ts'
import type { DMLoadErrorRecord } from '../../../shared/installers/store-errors.ts'
import { makeBridgeOperations, makeBridgeSubscribers } from '../bridge/operations.ts'

const { getDownloadStateTree, getLastProgressMapError, directMetadataAccessLoadManifest, ...operations } =
  makeBridgeOperations(DownloadManagerChannels)

/** Why the control's progress could not be read at last. An answer of any other form counts as no error. */
async function getProgressError(controlId: string): Promise<DMLoadErrorRecord | null> {
  const answer: unknown = await getLastProgressMapError(controlId)
  if (answer === null || answer === undefined) return null
  if (DMLoadError.codec.is(answer)) return answer
  console.error('downloadManagerProxy.bridge.getProgressError.decodeError', answer)
  return null
}

const subscribers = makeBridgeSubscribers({
  activityPubSub: DownloadManagerChannels.activity,
  subprocessLogPubSub: DownloadManagerChannels.subprocessLog,
  /** A control that is also watched for its preparation tells of that here too, as a status without any field. */
  installationStatusPubSub: DownloadManagerChannels.installationStatus,
  installationPreparationPubSub: DownloadManagerChannels.installationPreparation,
  verificationPubSub: DownloadManagerChannels.verificationStatus,
  installationFinishPubSub: DownloadManagerChannels.installationFinish,
  uninstallationFinishPubSub: DownloadManagerChannels.uninstallationFinish,
  executeFinishPubSub: DownloadManagerChannels.executeFinish,
  installationErrorsPubSub: DownloadManagerChannels.installationErrors,
  sendBrokenFileLogPubSub: DownloadManagerChannels.brokenFileLog,
})

/** Installs, updates, repairs, removes and starts plain builds. Refusals come back as values. */
export const downloadManagerProxy = Object.assign(subscribers, {
  bridge: {
    ...operations,
    makeDownloadStateTree: getDownloadStateTree,
    directMetadataAccess: { loadManifest: directMetadataAccessLoadManifest },
    getProgressError,
  },
})
