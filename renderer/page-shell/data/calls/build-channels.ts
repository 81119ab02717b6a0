/** The build channels of the profiling service. Members follow distribution and playtest channels instead. */
import {
  deleteChannel,
  deleteChannelAsAdmin,
  deleteChannelGroup,
  deleteChannelInListMyAccount,
  deleteChannelInListMyAccountAsAdmin,
  deleteRemoveFlagChannel,
  fetchChannelById,
  fetchChannelByIdAsAdmin,
  fetchChannelGroupById,
  fetchChannelGroupList,
  fetchChannelGroupListByChannelId,
  fetchChannelGroupListByGroupIdList,
  fetchChannelGroupMemberList,
  fetchChannelHistoryListByChannelId,
  fetchChannelHistoryListByChannelIdAsAdmin,
  fetchChannelList,
  fetchChannelListAsAdmin,
  fetchChannelListMyAccount,
  fetchChannelListMyAccountAsAdmin,
  postAppendFlagChannel,
  postNewChannel,
  postNewChannelAsAdmin,
  postNewChannelGroup,
  updateChannelGroup,
  updateChannelGroupChannelsFromBuildChannel,
  updateChannelGroupChannelsFromGroup,
  updateChannelGroupMember,
  updateChannelListMyAccount,
  updateChannelListMyAccountAsAdmin,
} from '../../../../shared/api/build-channels/operations.ts'
import type { ChannelGroup } from '../../../../shared/api/build-channels/records.ts'
import { once, retried } from '../../../foundation/backend/backend.ts'
import type { OfGame } from '../../../foundation/backend/backend.ts'
import { byRole } from './by-role.ts'
import { inBulk, nullAt } from './in-bulk.ts'

export const fetchChannelByIdWithRetry = byRole(retried(fetchChannelByIdAsAdmin), retried(fetchChannelById))
export const fetchChannelListWithRetry = byRole(retried(fetchChannelListAsAdmin), retried(fetchChannelList))
export const fetchChannelHistoryListWithRetry = byRole(
  retried(fetchChannelHistoryListByChannelIdAsAdmin),
  retried(fetchChannelHistoryListByChannelId),
)
export const postNewChannelWithRetry = byRole(once(postNewChannelAsAdmin), once(postNewChannel))
export const deleteChannelWithRetry = byRole(once(deleteChannelAsAdmin), once(deleteChannel))

export const fetchChannelListMyAccountWithRetry = byRole(
  once(fetchChannelListMyAccountAsAdmin),
  once(fetchChannelListMyAccount),
)
export const updateChannelListMyAccountWithRetry = byRole(
  once(updateChannelListMyAccountAsAdmin),
  once(updateChannelListMyAccount),
)
export const deleteChannelInListMyAccountWithRetry = byRole(
  once(deleteChannelInListMyAccountAsAdmin),
  once(deleteChannelInListMyAccount),
)

export const postAppendFlagChannelWithRetry = once(postAppendFlagChannel)
export const deleteRemoveFlagChannelWithRetry = once(deleteRemoveFlagChannel)

export const fetchChannelDetailBulkWithRetry = ({
  channelIds,
  ...game
}: OfGame & { channelIds: readonly string[] }) =>
  inBulk(channelIds, async (channelId) =>
    nullAt(await fetchChannelByIdWithRetry({ ...game, channelId }), 404, 409),
  )

export const fetchChannelGroupByIdWithRetry = retried(fetchChannelGroupById)
export const fetchChannelGroupListWithRetry = retried(fetchChannelGroupList)
export const fetchChannelGroupMemberListWithRetry = retried(fetchChannelGroupMemberList)
export const fetchChannelGroupByGroupIdListWithRetry = retried(fetchChannelGroupListByGroupIdList)
export const fetchChannelGroupListByChannelIdWithRetry = retried(fetchChannelGroupListByChannelId)
export const postNewChannelGroupWithRetry = once(postNewChannelGroup)
export const deleteChannelGroupWithRetry = once(deleteChannelGroup)
export const updateChannelGroupMemberWithRetry = once(updateChannelGroupMember)
export const updateChannelGroupChannelsFromGroupWithRetry = once(updateChannelGroupChannelsFromGroup)
export const updateChannelGroupChannelsFromBuildChannelWithRetry = once(
  updateChannelGroupChannelsFromBuildChannel,
)

/** `channelId` is the group's own id. */
export const updateChannelGroupWithRetry = ({
  channelId,
  ...change
}: OfGame & { channelId: string; channelGroup: Partial<ChannelGroup> }) =>
  once(updateChannelGroup)({ ...change, channelGroupId: channelId })
