import { SmartBuildChannels } from '../../../shared/installers/smart-build-channels.ts'
import { makeMappedSubscriber, makeSubscriber } from '../bridge/bridge.ts'
import { makeBridgeOperations } from '../bridge/operations.ts'

/** Installs smart builds through the maker's tool, one job at a time. Refusals come back as values. */
export const smartBuildManagerProxy = {
  bridge: makeBridgeOperations(SmartBuildChannels),
  get activityPubSub() {
    return makeMappedSubscriber(SmartBuildChannels.activity)
  },
  get downloadingStatusPubSub() {
    return makeMappedSubscriber(SmartBuildChannels.downloadingStatus)
  },
  get preDownloadInfoPubSub() {
    return makeMappedSubscriber(SmartBuildChannels.preDownloadInfo)
  },
  get stagingStatusPubSub() {
    return makeMappedSubscriber(SmartBuildChannels.stagingStatus)
  },
  get verifyStatusPubSub() {
    return makeMappedSubscriber(SmartBuildChannels.verifyStatus)
  },
  get repairStatusPubSub() {
    return makeMappedSubscriber(SmartBuildChannels.repairStatus)
  },
  get errorStatusPubSub() {
    return makeMappedSubscriber(SmartBuildChannels.errorStatus)
  },
  get installationFinishPubSub() {
    return makeSubscriber(SmartBuildChannels.installationFinish)
  },
  get uninstallationFinishPubSub() {
    return makeSubscriber(SmartBuildChannels.uninstallationFinish)
  },
  get processFinishPubSub() {
    return makeSubscriber(SmartBuildChannels.processFinish)
  },
  get executeFinishPubSub() {
    return makeSubscriber(SmartBuildChannels.executeFinish)
  },
  get initiateMaximumSchedulePubSub() {
    return makeSubscriber(SmartBuildChannels.initiateMaximumSchedule)
  },
}
