import { fetchChannelList, fetchChannelSubscribeByMe } from '../../../shared/api/channels/operations.ts'
import type { Channel } from '../../../shared/api/channels/records.ts'
import { fetchChannelMetricsById } from '../../../shared/api/tenant-manager/operations.ts'
import { fetchTrackList } from '../../../shared/api/tracks/operations.ts'
import { getChannelDetail } from './channel-detail.ts'
import { gatherPages, inBatches } from './gather.ts'
import { flagProperty, gameProperty, hubTool, oneOfProperty, textProperty, timeWindow } from './tool.ts'
import type { ToolCall } from './tool.ts'

const kinds = {
  type: oneOfProperty('Filter by type', 'distribution', 'playtest'),
  is_public: flagProperty('Filter by public/private'),
  is_archived: flagProperty('Filter by archived status'),
}
const listed = {
  properties: {
    ...gameProperty,
    ...timeWindow,
    created_by: textProperty('Filter by creator user ID'),
    ...kinds,
  },
  required: ['game_id', 'start_time', 'end_time'] as const,
}

interface KindsAsked {
  game_id: string
  start_time: string
  end_time: string
  type?: 'distribution' | 'playtest'
  is_public?: boolean
  is_archived?: boolean
}
type ListCall = ToolCall<KindsAsked & { created_by?: string }>

const filterOf = ({ input }: ToolCall<KindsAsked>) => ({
  gameId: input.game_id,
  startTime: input.start_time,
  endTime: input.end_time,
  type: input.type,
  public: input.is_public,
})

const listChannels = (call: ListCall): Promise<Channel[]> =>
  gatherPages((page) =>
    call.ask(fetchChannelList, {
      namespace: call.namespace,
      ...page,
      ...filterOf(call),
      archived: call.input.is_archived ?? false,
      sortBy: 'created_at:desc',
      createdBy: call.input.created_by,
    }),
  )

/** A link that opens the channel in the hub. */
const routeOf = ({ game_id, type, archived, id }: Channel): string =>
  `kelvo-hub://games/${game_id}/channels/${type}${archived ? 'Archived' : ''}/${id}`

const nameOf = ({ id, name }: Channel) => ({ channelId: id, channelName: name })

const describeKind = (channel: Channel) => ({
  ...nameOf(channel),
  memberCount: channel.member_count,
  type: channel.type,
  public: channel.public,
  archived: channel.archived,
})

export const GetChannelsToolDescription = hubTool({
  name: 'get_channels',
  description:
    'Get list of channels (basic info only). Use this by DEFAULT for channel lists unless user explicitly asks for activity/metrics. Max 3-month timespan; Always inform user of time range.',
  ...listed,
  async run(call) {
    const { ask, namespace, input } = call
    const countTracks = async (channelId: string) => {
      const asked = { namespace, gameId: input.game_id, channelId, limit: 100, offset: 0 }
      return (await ask(fetchTrackList, asked)).data.length
    }
    return inBatches(await listChannels(call), async (channel) => ({
      trackCount: await countTracks(channel.id).catch(() => 0),
      ...describeKind(channel),
      createdAt: channel.created_at,
      updatedAt: channel.updated_at,
      channelRoute: routeOf(channel),
    }))
  },
})

const getChannelMetrics = ({ ask, namespace }: Pick<ToolCall, 'ask' | 'namespace'>, { id }: Channel) =>
  ask(fetchChannelMetricsById, { namespace, channelId: id })

export const GetChannelActivityToolDescription = hubTool({
  name: 'get_channel_activity',
  description:
    'Get channel/build activity metrics (downloads, installs, playtime). Max 3-month timespan; Always inform user of time range.',
  ...listed,
  run: async (call) =>
    inBatches(await listChannels(call), async (channel) => ({
      ...(await getChannelMetrics(call, channel)),
      ...describeKind(channel),
      channelRoute: routeOf(channel),
    })),
})

export const GetUnsubscribedChannelActivityToolDescription = hubTool({
  name: 'get_unsubscribed_channel_activities',
  description:
    'Get activity of channels unsubscribed by current user. Max 3-month timespan; Always inform user of time range.',
  ...listed,
  async run(call) {
    const { ask, namespace, input } = call
    const [channels, { data: followed }] = await Promise.all([
      listChannels(call),
      ask(fetchChannelSubscribeByMe, { namespace, gameId: input.game_id }),
    ])
    const followedIds = new Set(followed.map(({ id }) => id))
    const others = channels.filter(({ id }) => !followedIds.has(id))
    return inBatches(others, async (channel) => ({
      ...(await getChannelMetrics(call, channel)),
      ...nameOf(channel),
      channelRoute: routeOf(channel),
    }))
  },
})

export const GetOutdatedChannelsToolDescription = hubTool({
  name: 'get_outdated_channels',
  description: 'Find channels not recently updated.',
  properties: { ...gameProperty, ...timeWindow, ...kinds },
  required: ['game_id', 'start_time', 'end_time'],
  async run(call) {
    const { data } = await call.ask(fetchChannelList, {
      namespace: call.namespace,
      offset: 0,
      limit: 20,
      ...filterOf(call),
      archived: call.input.is_archived,
      sortBy: 'updated_at:asc',
    })
    return data
  },
})

export const GetChannelDetailToolDescription = hubTool({
  name: 'get_channel_detail',
  description: 'Get detailed channel info, playtest feedback/reports.',
  properties: { ...gameProperty, channel_id: textProperty('Channel ID') },
  required: ['game_id', 'channel_id'],
  run: ({ input, ...call }) => getChannelDetail(call, input.game_id, input.channel_id),
})
