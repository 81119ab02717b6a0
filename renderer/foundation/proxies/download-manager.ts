import { DownloadManagerChannels } from '../../../shared/installers/download-manager-channels.ts'
import { DMLoadError } from '../../../shared/installers/store-errors.ts'
import type { DMLoadErrorRecord } from '../../../shared/installers/store-errors.ts'
import { makeMappedSubscriber, makeSubscriber } from '../bridge/bridge.ts'
import { makeBridgeOperations } from '../bridge/operations.ts'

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

/** Installs, updates, repairs, removes and starts plain builds. Refusals come back as values. */
export const downloadManagerProxy = {
  bridge: {
    ...operations,
    makeDownloadStateTree: getDownloadStateTree,
    directMetadataAccess: { loadManifest: directMetadataAccessLoadManifest },
    getProgressError,
  },
  get activityPubSub() {
    return makeMappedSubscriber(DownloadManagerChannels.activity)
  },
  get subprocessLogPubSub() {
    return makeMappedSubscriber(DownloadManagerChannels.subprocessLog)
  },
  /** A control that is also watched for its preparation tells of that here too, as a status without any field. */
  get installationStatusPubSub() {
    return makeMappedSubscriber(DownloadManagerChannels.installationStatus)
  },
  get installationPreparationPubSub() {
    return makeMappedSubscriber(DownloadManagerChannels.installationPreparation)
  },
  get verificationPubSub() {
    return makeMappedSubscriber(DownloadManagerChannels.verificationStatus)
  },
  get installationFinishPubSub() {
    return makeSubscriber(DownloadManagerChannels.installationFinish)
  },
  get uninstallationFinishPubSub() {
    return makeSubscriber(DownloadManagerChannels.uninstallationFinish)
  },
  get executeFinishPubSub() {
    return makeSubscriber(DownloadManagerChannels.executeFinish)
  },
  get installationErrorsPubSub() {
    return makeSubscriber(DownloadManagerChannels.installationErrors)
  },
  get sendBrokenFileLogPubSub() {
    return makeSubscriber(DownloadManagerChannels.brokenFileLog)
  },
}
