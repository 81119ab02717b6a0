import { Enum } from '../../../shared/core/enum.ts'
import type { NameOf } from '../../../shared/core/enum.ts'

/**
 * The kinds of cached backend data. A cached query's key is a list that begins with one of these names, so that
 * invalidating the list with the name alone drops everything of that kind.
 */
export const queryKeys = Enum(
  'deviceList',
  'deviceGroupList',
  'platformList',
  'deviceGroupMemberList',
  'nintendoDevkitList',
  'nintendoDeviceConnected',
  'nintendoDefaultDevkit',
  'nintendoFirmwareVersion',
  'nintendoInstallingCommand',
  'nintendoInstallerQueueCommand',
  'iosDevkitList',
  'iosInstallingCommand',
  'iosInstallerQueueCommand',
  'userNamespacesConfig',
  'user',
  'channelLatestBuild',
  'channelMetric',
  'channelDetail',
  'channelInstallations',
  'buildRecord',
  'userSelectedGame',
  'tenantNamespaceStatus',
  'onboardingStates',
  'latestOnboardingState',
  'tenantConfigs',
  'tenantFeatureFlags',
  'homeNamespaceAndPinnedNamespaceFirstGame',
  'joinedNamespaceList',
  'namespacesInvitationList',
  'namespaceConfig',
  'myBuildsDiskSpace',
  'buildStatusList',
  'availableDiskSpace',
  'gameSetups',
  'gameSetupLatest',
  'gameConfig',
  'gameList',
)
export type QueryKey = NameOf<typeof queryKeys>
