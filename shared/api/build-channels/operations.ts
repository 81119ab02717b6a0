import { anything } from '../../core/codec.ts'
import type { Fetched } from '../../request/guards.ts'
import { describedBy, operation } from '../operation/operation.ts'
import type { Operation } from '../operation/operation.ts'
import { runDescription } from '../operation/run-description.ts'
import type { AnyArgument } from '../operation/run-description.ts'
import {
  ChannelCodec,
  ChannelGroupCodec,
  GetChannelGroupListResponseCodec,
  GetChannelGroupMemberListResponseCodec,
  GetChannelHistoryListResponseCodec,
  GetChannelListMyAccountResponseCodec,
  GetChannelListResponseCodec,
  PostChannelResponseCodec,
} from './records.ts'
import type { ChannelGroup, ChannelInput } from './records.ts'

const CHANNELS = 'profiling/namespaces/{namespace}/games/{gameId}/channels'
const ADMIN_CHANNELS = 'profiling/admin/namespaces/{namespace}/games/{gameId}/channels'
const GROUPS = `${ADMIN_CHANNELS}/groups`
const MINE = 'config/namespaces/{namespace}/users/me/games/{gameId}/channels'

export interface BuildChannelRange {
  offset: number
  limit: number
}
const page = ({ offset, limit }: BuildChannelRange) => ({ offset, limit })

export interface BuildChannelFilter extends BuildChannelRange {
  platformId?: number
  buildId?: string
  sortBy?: string
  /** Lists only channels that have these bits of `FlagHelper`. */
  flag?: number
  /** Lists only channels that lack these bits of `FlagHelper`. */
  notFlag?: number
  search?: string
}

export const fetchChannelById = operation(`GET ${CHANNELS}/{channelId}`, ChannelCodec, {
  headers: 'token only',
})

export const fetchChannelList = operation(`GET ${CHANNELS}`, GetChannelListResponseCodec, {
  query: ({ offset, limit, platformId, buildId, sortBy, flag, notFlag, search }: BuildChannelFilter) => ({
    offset,
    limit,
    platformId: platformId || undefined,
    buildId: buildId || undefined,
    sortBy: sortBy || undefined,
    flag: flag || undefined,
    notFlag: notFlag || undefined,
    search: search || undefined,
  }),
  headers: 'token only',
})

export const postNewChannel = operation(`POST ${CHANNELS}`, PostChannelResponseCodec, {
  body: ({ channel }: { channel: ChannelInput }) => channel,
})

export const updateChannel = operation(`PATCH ${CHANNELS}/{channelId}`, anything, {
  body: ({ channelInput }: { channelInput: ChannelInput }) => channelInput,
})

export const deleteChannel = operation(`DELETE ${CHANNELS}/{channelId}`, anything)

/** Lists the builds that have been the head of a build channel. With `unique`, each build is listed once. */
export const fetchChannelHistoryListByChannelId = operation(
  `GET ${CHANNELS}/{channelId}/histories`,
  GetChannelHistoryListResponseCodec,
  {
    query: ({ unique, ...fields }: BuildChannelRange & { unique?: boolean }) => ({
      ...page(fields),
      unique: unique || undefined,
    }),
    headers: 'token only',
  },
)

/** Returns the ids of the build channels that the member is subscribed to. */
export const fetchChannelListMyAccount = operation(`GET ${MINE}`, GetChannelListMyAccountResponseCodec, {
  headers: 'token only',
})

/** Removes one build channel from the member's subscriptions. */
export const deleteChannelInListMyAccount = operation(`DELETE ${MINE}/{channelId}`, anything, {
  headers: 'token only',
})

/** Replaces the list of build channels that the member is subscribed to. */
export const updateChannelListMyAccount = operation(`PUT ${MINE}`, anything, {
  body: ({ channelList }: { channelList: string[] }) => ({ stream_ids: channelList }),
})

/** The same call on the administrators' path of the service. */
function asAdmin<Argument, T>(member: Operation<Argument, T>): Operation<Argument, T> {
  const path = member.description.path.replace('/namespaces/', '/admin/namespaces/')
  const description = { ...member.description, path }
  return describedBy(
    { description },
    (argument: Argument) => runDescription(description, argument as AnyArgument) as Promise<Fetched<T>>,
  )
}

export const fetchChannelByIdAsAdmin = asAdmin(fetchChannelById)
export const fetchChannelListAsAdmin = asAdmin(fetchChannelList)
export const postNewChannelAsAdmin = asAdmin(postNewChannel)
export const updateChannelAsAdmin = asAdmin(updateChannel)
export const deleteChannelAsAdmin = asAdmin(deleteChannel)
export const fetchChannelHistoryListByChannelIdAsAdmin = asAdmin(fetchChannelHistoryListByChannelId)
export const fetchChannelListMyAccountAsAdmin = asAdmin(fetchChannelListMyAccount)
export const deleteChannelInListMyAccountAsAdmin = asAdmin(deleteChannelInListMyAccount)
export const updateChannelListMyAccountAsAdmin = asAdmin(updateChannelListMyAccount)

/** Replaces the subscriptions of another user. */
export const updateUserChannelSubscription = operation(
  'PUT config/admin/namespaces/{namespace}/users/{userId}/games/{gameId}/channels',
  anything,
  { body: ({ channelIds }: { channelIds: string[] }) => ({ stream_ids: channelIds }) },
)

/** Sets one bit of the build channel's `flag`. See `FlagHelper`. */
export const postAppendFlagChannel = operation(`POST ${CHANNELS}/{channelId}/flags/{flag}`, anything)
export const deleteRemoveFlagChannel = operation(`DELETE ${CHANNELS}/{channelId}/flags/{flag}`, anything)

/** Lists the groups that contain a build channel. */
export const fetchChannelGroupListByChannelId = operation(
  `GET ${ADMIN_CHANNELS}/{channelId}/groups`,
  GetChannelGroupListResponseCodec,
  { query: page, headers: 'token only' },
)

/** Replaces the groups that contain a build channel. */
export const updateChannelGroupChannelsFromBuildChannel = operation(
  `PUT ${ADMIN_CHANNELS}/{channelId}/groups`,
  anything,
  { body: ({ channelGroupIds }: { channelGroupIds: string[] }) => channelGroupIds },
)

export const fetchChannelGroupList = operation(`GET ${GROUPS}`, GetChannelGroupListResponseCodec, {
  query: page,
  headers: 'token only',
})

export const fetchChannelGroupById = operation(`GET ${GROUPS}/{channelGroupId}`, ChannelGroupCodec, {
  headers: 'token only',
})

export interface GroupToSave {
  channelGroup: Partial<ChannelGroup>
}

export const postNewChannelGroup = operation(`POST ${GROUPS}`, anything, {
  body: ({ channelGroup }: GroupToSave) => channelGroup,
})

export const updateChannelGroup = operation(`PATCH ${GROUPS}/{channelGroupId}`, anything, {
  body: ({ channelGroup }: GroupToSave) => channelGroup,
})

export const deleteChannelGroup = operation(`DELETE ${GROUPS}/{channelGroupId}`, anything)

/** Lists the build channels of a group. */
export const fetchChannelGroupListByGroupIdList = operation(
  `GET ${GROUPS}/{channelGroupId}/channels`,
  GetChannelListResponseCodec,
  { query: page, headers: 'token only' },
)

/** Replaces the build channels of a group. */
export const updateChannelGroupChannelsFromGroup = operation(
  `PUT ${GROUPS}/{channelGroupId}/channels`,
  anything,
  { body: ({ channelIds }: { channelIds: string[] }) => channelIds },
)

export const fetchChannelGroupMemberList = operation(
  `GET ${GROUPS}/{channelGroupId}/members`,
  GetChannelGroupMemberListResponseCodec,
  { query: page, headers: 'token only' },
)

/** Replaces the members of a group. */
export const updateChannelGroupMember = operation(`PUT ${GROUPS}/{channelGroupId}/members`, anything, {
  body: ({ userIds }: { userIds: string[] }) => userIds,
})
