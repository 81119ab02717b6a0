/**
 * The build channels of the profiling service, which are not the distribution and playtest channels that members
 * follow.
 */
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
import { mapRight } from '../../../../shared/core/result.ts'
import { deleteIfStill, editNow, everyPage, once, retried } from '../../../foundation/backend/backend.ts'
import type { BackendCall, Edited, OfGame } from '../../../foundation/backend/backend.ts'
import { byRole } from './by-role.ts'
import { inBulk, nullAt } from './in-bulk.ts'

interface ListEdit {
  /** The ids that the member has seen. */
  begun: readonly string[]
  wanted: readonly string[]
}

/** The backend replaces the whole list, so this also sends what colleagues have added in the meantime. */
const editList =
  <Asked extends object>(
    read: BackendCall<Asked, readonly string[]>,
    write: (asked: Asked, ids: string[]) => ReturnType<BackendCall<Asked, unknown>>,
  ) =>
  ({ begun, wanted, ...rest }: Asked & ListEdit) => {
    const asked = rest as unknown as Asked
    return editNow({
      read: async () => mapRight(await read(asked), (ids) => ({ ids: [...ids] })),
      begun: { ids: [...begun] },
      wanted: { ids: [...wanted] },
      write: ({ ids }) => write(asked, ids),
    })
  }

interface OneChannel extends OfGame {
  channelId: string
}

interface OneGroup extends OfGame {
  channelGroupId: string
}

export const fetchChannelByIdWithRetry = byRole(retried(fetchChannelByIdAsAdmin), retried(fetchChannelById))
export const fetchChannelListWithRetry = byRole(retried(fetchChannelListAsAdmin), retried(fetchChannelList))
export const fetchChannelHistoryListWithRetry = byRole(
  retried(fetchChannelHistoryListByChannelIdAsAdmin),
  retried(fetchChannelHistoryListByChannelId),
)
export const postNewChannelWithRetry = byRole(once(postNewChannelAsAdmin), once(postNewChannel))
/** `name` is the name in the question that the member has confirmed. */
export const deleteChannelWithRetry = ({ name, ...channel }: OneChannel & { name: string }) =>
  deleteIfStill({
    read: () => fetchChannelByIdWithRetry(channel),
    isStill: (now) => now.name === name,
    act: () => byRole(once(deleteChannelAsAdmin), once(deleteChannel))(channel),
  })

export const fetchChannelListMyAccountWithRetry = byRole(
  once(fetchChannelListMyAccountAsAdmin),
  once(fetchChannelListMyAccount),
)
const writeChannelListMyAccount = byRole(
  once(updateChannelListMyAccountAsAdmin),
  once(updateChannelListMyAccount),
)
export const updateChannelListMyAccountWithRetry = editList<OfGame>(
  fetchChannelListMyAccountWithRetry,
  (game, channelList) => writeChannelListMyAccount({ ...game, channelList }),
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
/** `name` is the name in the question that the member has confirmed. */
export const deleteChannelGroupWithRetry = ({ name, ...group }: OneGroup & { name: string }) =>
  deleteIfStill({
    read: () => once(fetchChannelGroupById)(group),
    isStill: (now) => now.name === name,
    act: () => once(deleteChannelGroup)(group),
  })

const idsOf = (rows: readonly { id: string }[]): string[] => rows.map(({ id }) => id)

export const updateChannelGroupMemberWithRetry = editList<OneGroup>(
  everyPage(once(fetchChannelGroupMemberList)),
  (group, userIds) => once(updateChannelGroupMember)({ ...group, userIds }),
)
export const updateChannelGroupChannelsFromGroupWithRetry = editList<OneGroup>(
  async (group) => mapRight(await everyPage(once(fetchChannelGroupListByGroupIdList))(group), idsOf),
  (group, channelIds) => once(updateChannelGroupChannelsFromGroup)({ ...group, channelIds }),
)
export const updateChannelGroupChannelsFromBuildChannelWithRetry = editList<OneChannel>(
  async (channel) => mapRight(await everyPage(once(fetchChannelGroupListByChannelId))(channel), idsOf),
  (channel, channelGroupIds) =>
    once(updateChannelGroupChannelsFromBuildChannel)({ ...channel, channelGroupIds }),
)

type GroupFields = Partial<Pick<ChannelGroup, 'name' | 'description'>>

/** `channelId` is the id of the group. */
export const updateChannelGroupWithRetry = ({
  channelId: channelGroupId,
  begun,
  wanted,
  ...game
}: OneChannel & Edited<GroupFields>) =>
  editNow<ChannelGroup, GroupFields, unknown>({
    read: () => once(fetchChannelGroupById)({ ...game, channelGroupId }),
    begun,
    wanted,
    write: (_, channelGroup) => once(updateChannelGroup)({ ...game, channelGroupId, channelGroup }),
  })
