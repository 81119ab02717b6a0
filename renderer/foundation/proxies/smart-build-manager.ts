import { SmartBuildChannels } from '../../../shared/installers/smart-build-channels.ts'
import { makeBridgeOperations, makeBridgeSubscribers } from '../bridge/operations.ts'

/** What the installer tells: to those who watch a control, or to every page. */
const subscribers = makeBridgeSubscribers({
  activityPubSub: SmartBuildChannels.activity,
  downloadingStatusPubSub: SmartBuildChannels.downloadingStatus,
  preDownloadInfoPubSub: SmartBuildChannels.preDownloadInfo,
  stagingStatusPubSub: SmartBuildChannels.stagingStatus,
  verifyStatusPubSub: SmartBuildChannels.verifyStatus,
  repairStatusPubSub: SmartBuildChannels.repairStatus,
  errorStatusPubSub: SmartBuildChannels.errorStatus,
  installationFinishPubSub: SmartBuildChannels.installationFinish,
  uninstallationFinishPubSub: SmartBuildChannels.uninstallationFinish,
  processFinishPubSub: SmartBuildChannels.processFinish,
  executeFinishPubSub: SmartBuildChannels.executeFinish,
  initiateMaximumSchedulePubSub: SmartBuildChannels.initiateMaximumSchedule,
})

/** Installs smart builds through the maker's tool, one job at a time. Refusals come back as values. */
export const smartBuildManagerProxy = Object.assign(subscribers, {
  bridge: makeBridgeOperations(SmartBuildChannels),
})
