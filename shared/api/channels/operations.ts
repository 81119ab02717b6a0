import { anything, list } from '../../core/codec.ts'
import { fetchNextPage } from '../../request/pagination.ts'
import { bodyParams, describedBy, operation, rest } from '../operation/operation.ts'
import type { ListRange } from '../operation/operation.ts'
import {
  ChannelCountCodec,
  ChannelDetailCodec,
  ChannelGroupCountCodec,
  ChannelGroupViewerCodec,
  ChannelInviteBulkResponseCodec,
  ChannelSubscriberCodec,
  ChannelViewerCodec,
  DeleteChannelResponseCodec,
  GetChannelListResponseCodec,
  ResponseChannelGroupsCodec,
  ResponseChannelSubscriberCodec,
  ResponseChannelViewerCodec,
  ResponseListChannelTrackBuildsCodec,
  UpdateChannelResponseCodec,
} from './records.ts'
import type { ChannelDetail } from './records.ts'

const NAMESPACE = 'channel/namespaces/{namespace}'
const CHANNELS = `${NAMESPACE}/games/{gameId}/channels` as const
const CHANNEL = `${CHANNELS}/{channelId}` as const

export interface ChannelFilter extends ListRange {
  search?: string
  /** Values of `ChannelPlaytestState`, separated by commas. */
  status?: string
  archived?: boolean
  type?: 'distribution' | 'playtest'
  /** A field and a direction, such as "created_at:desc". */
  sortBy?: string
  startTime?: string
  endTime?: string
  /** The id of the user who created the channel. */
  createdBy?: string
  public?: boolean
  /** Include `groups` and `viewers` in the reply. */
  withGroup?: boolean
  withViewer?: boolean
}

const discoverChannels = operation(`GET ${CHANNELS}/discovers`, GetChannelListResponseCodec, {
  query: rest<ChannelFilter>(),
})

/** Pass a paging link of an earlier reply as `url` to get that page. All other fields are then ignored. */
export const fetchChannelList = describedBy(
  discoverChannels,
  ({ url, ...argument }: Parameters<typeof discoverChannels>[0] & { url?: string }) =>
    url
      ? fetchNextPage({ apiParam: argument.apiParam, path: url, codec: GetChannelListResponseCodec })
      : discoverChannels(argument),
)

/** Lists the channels of all games. */
export const fetchChannelAdminList = operation(`GET ${NAMESPACE}/channels`, GetChannelListResponseCodec, {
  query: rest<ChannelFilter>(),
  nullsInQuery: 'dropped',
})

/** Lists the channels that the member is subscribed to. */
export const fetchChannelSubscribeByMe = operation(`GET ${CHANNELS}/me`, GetChannelListResponseCodec, {
  query: rest<ChannelFilter>(),
})

export const subscribeChannel = operation(`POST ${CHANNEL}/subscribe`, ChannelSubscriberCodec)
export const deleteChannelSubscribe = operation(`DELETE ${CHANNEL}/subscribe`, DeleteChannelResponseCodec)

export interface NewChannel {
  name: string
  description?: string
  game_id: string
  public: boolean
  archived: boolean
  type: 'distribution'
  external_share?: boolean
}

export const createChannel = operation(`POST ${CHANNELS}`, ChannelDetailCodec, {
  body: bodyParams<NewChannel>,
})

export const fetchChannelById = operation(`GET ${CHANNEL}`, ChannelDetailCodec, {
  query: rest<{ withGroup?: boolean; withViewer?: boolean }>(),
})

/** Replaces the whole record, so pass the channel as last fetched with your changes applied. */
export const updateChannel = operation(`PUT ${CHANNEL}`, UpdateChannelResponseCodec, {
  body: bodyParams<ChannelDetail>,
})

export const deleteChannel = operation(`DELETE ${CHANNEL}`, anything)

/** Gives users access to a private channel. */
export const createChannelViewer = operation(`POST ${CHANNEL}/viewers`, list(ChannelViewerCodec), {
  body: bodyParams<{ users: string[] }>,
})

export const fetchChannelViewerList = operation(`GET ${CHANNEL}/viewers`, ResponseChannelViewerCodec, {
  query: rest<ListRange>(),
})

export interface AccessRemoval {
  /** Also uninstalls the channel's builds from the machines of members who lose access. */
  remoteDelete?: boolean | null
}

export const deleteChannelViewer = operation(
  `DELETE ${CHANNEL}/viewers/{userId}`,
  DeleteChannelResponseCodec,
  { query: rest<AccessRemoval>(), nullsInQuery: 'dropped' },
)

/** Gives user groups access to a private channel. */
export const createChannelGroupViewer = operation(`POST ${CHANNEL}/groups`, list(ChannelGroupViewerCodec), {
  body: bodyParams<{ groups: string[] }>,
})

export const fetchChannelGroupList = operation(`GET ${CHANNEL}/groups`, ResponseChannelGroupsCodec, {
  query: rest<ListRange>(),
})

export const deleteChannelGroup = operation(
  `DELETE ${CHANNEL}/groups/{groupId}`,
  DeleteChannelResponseCodec,
  { query: rest<AccessRemoval>(), nullsInQuery: 'dropped' },
)

export const fetchChannelSubscriber = operation(
  `GET ${CHANNEL}/subscribers`,
  ResponseChannelSubscriberCodec,
  { query: rest<ListRange>() },
)

export const fetchChannelSubscriberCount = operation(`GET ${CHANNEL}/subscribers/count`, ChannelCountCodec, {
  query: rest<object>(),
})
export const fetchChannelViewerCount = operation(`GET ${CHANNEL}/viewers/count`, ChannelCountCodec, {
  query: rest<object>(),
})
export const fetchChannelGroupViewerCount = operation(`GET ${CHANNEL}/groups/count`, ChannelCountCodec, {
  query: rest<object>(),
})

export const fetchGroupChannelCount = operation(
  `GET ${NAMESPACE}/groups/channels/count`,
  ChannelGroupCountCodec,
  { query: rest<{ groupId?: string | null }>(), nullsInQuery: 'dropped' },
)

/** Lists the builds that have been the head of one of the channel's tracks. */
export const fetchListChannelTrackBuilds = operation(
  `GET ${CHANNEL}/builds`,
  ResponseListChannelTrackBuildsCodec,
  { query: rest<ListRange>() },
)

export interface InvitationMail {
  /** The web address that the e-mail links to. */
  link: string
  sender_email_address: string
  sender_user_id: string
  recipient: {
    recipient_email_address: string
    recipient_username: string
    recipient_user_id: string
  }[]
}

/** Sends members an e-mail with a link to the channel. */
export const InviteBulkChannel = operation(`POST ${CHANNEL}/invites`, ChannelInviteBulkResponseCodec, {
  body: bodyParams<InvitationMail>,
})

/** Shares the channel with people outside the studio. */
export const shareChannel = operation(`POST ${CHANNEL}/share`, anything, {
  body: bodyParams<{ emails: string[] }>,
})
