/** Build channels and their groups. Administrators can use the same operations under different paths. */
import { ChannelInputCodec } from '../../shared/api/build-channels/records.ts'
import { list, optional, record, text } from '../../shared/core/codec.ts'
import { contains, sorted } from '../http/filters.ts'
import { bodyOf, errorCodes, existing, onlyFor, cutPage, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { addBuildChannel, addBuildChannelGroup, buildChannelsOf, setHead } from '../world/build-channels.ts'
import type { BuildChannelRow, BuildChannelGroup } from '../world/build-channels.ts'
import { contributors } from '../world/roles.ts'
import { gameOf } from './named-rows.ts'

const channels = '/profiling/namespaces/{namespace}/games/{gameId}/channels'
const adminChannels = '/profiling/admin/namespaces/{namespace}/games/{gameId}/channels'
const groups = `${adminChannels}/groups`
const mine = '/config/namespaces/{namespace}/users/me/games/{gameId}/channels'
const mineAsAdmin = '/config/admin/namespaces/{namespace}/users/me/games/{gameId}/channels'

type GameCall = Call<'namespace' | 'gameId'>
type ChannelCall = Call<'namespace' | 'gameId' | 'channelId'>
type GroupCall = Call<'namespace' | 'gameId' | 'groupId'>

export const buildChannels = defineService('build-channels', {
  [`GET ${channels}`]: listChannels,
  [`POST ${channels}`]: onlyFor(contributors, createChannel),
  [`GET ${channels}/{channelId}`]: channelOf,
  [`PATCH ${channels}/{channelId}`]: onlyFor(contributors, changeChannel),
  [`DELETE ${channels}/{channelId}`]: onlyFor(contributors, removeChannel),
  [`GET ${channels}/{channelId}/histories`]: listHistory,
  [`POST ${channels}/{channelId}/flags/{flag}`]: onlyFor(contributors, (call) => {
    channelOf(call).flag |= Number(call.path.flag)
  }),
  [`DELETE ${channels}/{channelId}/flags/{flag}`]: onlyFor(contributors, (call) => {
    channelOf(call).flag &= ~Number(call.path.flag)
  }),

  [`GET ${adminChannels}`]: onlyFor(['admin'], listChannels),
  [`POST ${adminChannels}`]: onlyFor(['admin'], createChannel),
  [`GET ${adminChannels}/{channelId}`]: onlyFor(['admin'], channelOf),
  [`PATCH ${adminChannels}/{channelId}`]: onlyFor(['admin'], changeChannel),
  [`DELETE ${adminChannels}/{channelId}`]: onlyFor(['admin'], removeChannel),
  [`GET ${adminChannels}/{channelId}/histories`]: onlyFor(['admin'], listHistory),

  [`GET ${mine}`]: listFollowed,
  [`PUT ${mine}`]: (call) => follow(call, call.member.userId),
  [`DELETE ${mine}/{channelId}`]: unfollow,
  [`GET ${mineAsAdmin}`]: onlyFor(['admin'], listFollowed),
  [`PUT ${mineAsAdmin}`]: onlyFor(['admin'], (call) => follow(call, call.member.userId)),
  [`DELETE ${mineAsAdmin}/{channelId}`]: onlyFor(['admin'], unfollow),
  'PUT /config/admin/namespaces/{namespace}/users/{userId}/games/{gameId}/channels': onlyFor(
    ['admin'],
    (call) => follow(call, call.path.userId),
  ),

  [`GET ${groups}`]: onlyFor(['admin'], (call) => cutPage(call, groupsOfGame(call))),
  [`POST ${groups}`]: onlyFor(['admin'], createGroup),
  [`GET ${groups}/{groupId}`]: onlyFor(['admin'], groupOf),
  [`PATCH ${groups}/{groupId}`]: onlyFor(['admin'], (call) => {
    const changes = bodyOf(call, record({ name: optional(text), description: optional(text) }))
    Object.assign(groupOf(call), changes, { updated_at: call.world.time() })
  }),
  [`DELETE ${groups}/{groupId}`]: onlyFor(['admin'], (call) => {
    const table = buildChannelsOf(call.world)
    const group = groupOf(call)
    table.groups = table.groups.filter((other) => other !== group)
    table.groupChannels = table.groupChannels.filter(({ groupId }) => groupId !== group.id)
    table.groupMembers = table.groupMembers.filter(({ groupId }) => groupId !== group.id)
  }),

  [`GET ${groups}/{groupId}/channels`]: onlyFor(['admin'], (call) => {
    const { groupChannels } = buildChannelsOf(call.world)
    const inGroup = groupChannels.filter(({ groupId }) => groupId === groupOf(call).id)
    return cutPage(
      call,
      channelsOfGame(call).filter(({ id }) => inGroup.some(({ channelId }) => channelId === id)),
    )
  }),
  [`PUT ${groups}/{groupId}/channels`]: onlyFor(['admin'], (call) => {
    const table = buildChannelsOf(call.world)
    const { id } = groupOf(call)
    const added = bodyOf(call, list(text)).map((channelId) => ({ groupId: id, channelId }))
    table.groupChannels = [...table.groupChannels.filter(({ groupId }) => groupId !== id), ...added]
  }),
  [`GET ${adminChannels}/{channelId}/groups`]: onlyFor(['admin'], (call) => {
    const { groupChannels } = buildChannelsOf(call.world)
    const ofChannel = groupChannels.filter(({ channelId }) => channelId === channelOf(call).id)
    return cutPage(
      call,
      groupsOfGame(call).filter(({ id }) => ofChannel.some(({ groupId }) => groupId === id)),
    )
  }),
  [`PUT ${adminChannels}/{channelId}/groups`]: onlyFor(['admin'], (call) => {
    const table = buildChannelsOf(call.world)
    const { id } = channelOf(call)
    const added = bodyOf(call, list(text)).map((groupId) => ({ groupId, channelId: id }))
    table.groupChannels = [...table.groupChannels.filter(({ channelId }) => channelId !== id), ...added]
  }),
  [`GET ${groups}/{groupId}/members`]: onlyFor(['admin'], (call) => {
    const { id } = groupOf(call)
    const inGroup = buildChannelsOf(call.world).groupMembers.filter(({ groupId }) => groupId === id)
    return cutPage(
      call,
      inGroup.map(({ userId }) => userId),
    )
  }),
  [`PUT ${groups}/{groupId}/members`]: onlyFor(['admin'], (call) => {
    const table = buildChannelsOf(call.world)
    const { id } = groupOf(call)
    const added = bodyOf(call, list(text)).map((userId) => ({ groupId: id, userId }))
    table.groupMembers = [...table.groupMembers.filter(({ groupId }) => groupId !== id), ...added]
  }),
})

function channelsOfGame(call: GameCall): BuildChannelRow[] {
  const { id } = gameOf(call)
  return buildChannelsOf(call.world).channels.filter((channel) => channel.game_id === id)
}

function groupsOfGame(call: GameCall): BuildChannelGroup[] {
  const { id } = gameOf(call)
  return buildChannelsOf(call.world).groups.filter((group) => group.game_id === id)
}

function channelOf(call: ChannelCall): BuildChannelRow {
  return existing(
    channelsOfGame(call).find(({ id }) => id === call.path.channelId),
    'channel',
  )
}

function groupOf(call: GroupCall): BuildChannelGroup {
  return existing(
    groupsOfGame(call).find(({ id }) => id === call.path.groupId),
    'channel group',
  )
}

function listChannels(call: GameCall) {
  const { query } = call
  const [flag, notFlag] = [Number(query['flag'] ?? 0), Number(query['notFlag'] ?? 0)]
  const rows = channelsOfGame(call).filter(
    (channel) =>
      contains(channel.name, query['search']) &&
      (!query['platformId'] || String(channel.platform_id) === query['platformId']) &&
      (channel.flag & flag) === flag &&
      (channel.flag & notFlag) === 0,
  )
  return cutPage(call, sorted(rows, query['sortBy']))
}

function createChannel(call: GameCall) {
  const { world } = call
  const { name, build_id: buildId, platform_id: platformId } = bodyOf(call, ChannelInputCodec)
  if (channelsOfGame(call).some((channel) => channel.name === name)) {
    return refuse(409, errorCodes.conflict, 'the channel already exists')
  }
  const head = world.builds.find(({ id }) => id === buildId) ?? null
  const channel = addBuildChannel(world, gameOf(call).id, name, head, platformId)
  return { build_id: channel.head_id, id: channel.id, platform_id: channel.platform_id, name }
}

/** An empty build id removes the head. */
function changeChannel(call: ChannelCall): void {
  const { world } = call
  const { name, build_id: buildId } = bodyOf(call, ChannelInputCodec)
  const channel = channelOf(call)
  channel.name = name
  if (buildId === null) return
  const head = buildId === '' ? null : world.builds.find(({ id }) => id === buildId)
  setHead(world, channel, head === null ? null : existing(head, 'build'))
}

function removeChannel(call: ChannelCall): void {
  const table = buildChannelsOf(call.world)
  const channel = channelOf(call)
  setHead(call.world, channel, null)
  table.channels = table.channels.filter((other) => other !== channel)
  table.groupChannels = table.groupChannels.filter(({ channelId }) => channelId !== channel.id)
}

function listHistory(call: ChannelCall) {
  const { id } = channelOf(call)
  const { history } = buildChannelsOf(call.world)
  const buildIds = history.filter(({ channelId }) => channelId === id).map(({ buildId }) => buildId)
  const shown = call.query['unique'] === 'true' ? [...new Set(buildIds)] : buildIds
  const heads = shown.map((buildId) => call.world.builds.find((build) => build.id === buildId))
  return cutPage(
    call,
    heads.filter((build) => build !== undefined),
  )
}

function createGroup(call: GameCall): BuildChannelGroup {
  const { name, description = '' } = bodyOf(call, record({ name: text, description: optional(text) }))
  return Object.assign(addBuildChannelGroup(call.world, gameOf(call).id, name), { description })
}

const followKey = (call: GameCall, userId: string) => `${userId}/${gameOf(call).id}`

function listFollowed(call: GameCall): string[] {
  return buildChannelsOf(call.world).followed.get(followKey(call, call.member.userId)) ?? []
}

function follow(call: GameCall, userId: string): void {
  const { stream_ids: ids } = bodyOf(call, record({ stream_ids: list(text) }))
  buildChannelsOf(call.world).followed.set(followKey(call, userId), ids)
}

function unfollow(call: ChannelCall): void {
  const left = listFollowed(call).filter((id) => id !== call.path.channelId)
  buildChannelsOf(call.world).followed.set(followKey(call, call.member.userId), left)
}
