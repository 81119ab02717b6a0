import { expect } from 'vitest'

import {
  addBuildChannel,
  addBuildChannelGroup,
  buildChannelsOf,
} from '../../../studio/world/build-channels.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'

checkOperations('build-channels', operations, ({ world }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  const [old, build] = [comet.build(), comet.build()]
  const channel = addBuildChannel(world, comet.id, 'Nightly', old.row)
  const group = addBuildChannelGroup(world, comet.id, 'Console', [channel])
  const table = buildChannelsOf(world)
  const CHANNELS = `/profiling/namespaces/${namespace}/games/${comet.id}/channels`
  const ADMIN = `/profiling/admin/namespaces/${namespace}/games/${comet.id}/channels`
  const MINE = `/config/namespaces/${namespace}/users/me/games/${comet.id}/channels`
  const GROUPS = `${ADMIN}/groups`
  const mineAsAdmin = MINE.replace('/namespaces', '/admin/namespaces')
  const game = { namespace, gameId: comet.id }
  const one = { ...game, channelId: channel.id }
  const ofGroup = { ...game, channelGroupId: group.id }
  const page = { offset: 0, limit: 20 }
  const input = { build_id: build.id, platform_id: 7, name: 'Nightly' }
  const newChannel = { ...input, name: 'Weekly' }
  const unset = { platformId: 0, buildId: '', sortBy: '', flag: 0, notFlag: 0, search: '' }

  const read = { headers: 'token only', reply: { id: channel.id, head_id: old.id } } as const
  const list = { headers: 'token only', reply: { data: [{ id: channel.id }] } } as const
  const groups = { headers: 'token only', reply: { data: [{ id: group.id }] } } as const
  const create = { body: newChannel, reply: { name: 'Weekly' } }
  const change = { body: input, after: () => expect(channel.head_id).toBe(build.id) }
  const remove = { after: () => expect(buildChannelsOf(world).channels).toEqual([]) }
  const follow = {
    body: { stream_ids: ['a', 'b'] },
    after: () => expect([...table.followed.values()]).toEqual([['a', 'b']]),
  }
  return {
    fetchChannelById: {
      with: one,
      asks: `GET ${CHANNELS}/${channel.id}`,
      ...read,
      mayBeNull: ['head_id', 'platform_id'],
    },
    fetchChannelByIdAsAdmin: { with: one, asks: `GET ${ADMIN}/${channel.id}`, ...read },
    fetchChannelList: [
      { with: { ...game, ...page, ...unset }, asks: `GET ${CHANNELS}?offset=0&limit=20`, ...list },
      {
        with: { ...game, ...page, search: 'night', notFlag: 1024, buildId: 'b1', platformId: 7 },
        asks: `GET ${CHANNELS}?offset=0&limit=20&platformId=7&buildId=b1&notFlag=1024&search=night`,
        ...list,
      },
      {
        with: { ...game, ...page, flag: 1024, sortBy: 'name:asc' },
        asks: `GET ${CHANNELS}?offset=0&limit=20&sortBy=name%3Aasc&flag=1024`,
        headers: 'token only',
        reply: { data: [] },
      },
    ],
    fetchChannelListAsAdmin: { with: { ...game, ...page }, asks: `GET ${ADMIN}?offset=0&limit=20`, ...list },
    postNewChannel: { with: { ...game, channel: newChannel }, asks: `POST ${CHANNELS}`, ...create },
    postNewChannelAsAdmin: { with: { ...game, channel: newChannel }, asks: `POST ${ADMIN}`, ...create },
    updateChannel: {
      with: { ...one, channelInput: input },
      asks: `PATCH ${CHANNELS}/${channel.id}`,
      ...change,
    },
    updateChannelAsAdmin: {
      with: { ...one, channelInput: input },
      asks: `PATCH ${ADMIN}/${channel.id}`,
      ...change,
    },
    deleteChannel: { with: one, asks: `DELETE ${CHANNELS}/${channel.id}`, ...remove },
    deleteChannelAsAdmin: { with: one, asks: `DELETE ${ADMIN}/${channel.id}`, ...remove },
    fetchChannelHistoryListByChannelId: {
      with: { ...one, ...page, unique: false },
      asks: `GET ${CHANNELS}/${channel.id}/histories?offset=0&limit=20`,
      headers: 'token only',
      reply: { data: [{ id: old.id }] },
    },
    fetchChannelHistoryListByChannelIdAsAdmin: {
      with: { ...one, ...page, unique: true },
      asks: `GET ${ADMIN}/${channel.id}/histories?offset=0&limit=20&unique=true`,
      headers: 'token only',
      reply: { data: [{ id: old.id }] },
    },
    fetchChannelListMyAccount: { with: game, asks: `GET ${MINE}`, headers: 'token only', reply: [] },
    fetchChannelListMyAccountAsAdmin: {
      with: game,
      asks: `GET ${mineAsAdmin}`,
      headers: 'token only',
      reply: [],
    },
    deleteChannelInListMyAccount: {
      with: one,
      asks: `DELETE ${MINE}/${channel.id}`,
      headers: 'token only',
    },
    deleteChannelInListMyAccountAsAdmin: {
      with: one,
      asks: `DELETE ${mineAsAdmin}/${channel.id}`,
      headers: 'token only',
    },
    updateChannelListMyAccount: {
      with: { ...game, channelList: ['a', 'b'] },
      asks: `PUT ${MINE}`,
      ...follow,
    },
    updateChannelListMyAccountAsAdmin: {
      with: { ...game, channelList: ['a', 'b'] },
      asks: `PUT ${mineAsAdmin}`,
      ...follow,
    },
    updateUserChannelSubscription: {
      with: { ...game, userId: 'u1', channelIds: ['a', 'b'] },
      asks: `PUT ${mineAsAdmin.replace('/me/', '/u1/')}`,
      ...follow,
    },
    postAppendFlagChannel: {
      with: { ...one, flag: 1024 },
      asks: `POST ${CHANNELS}/${channel.id}/flags/1024`,
      after: () => expect(channel.flag).toBe(1024),
    },
    deleteRemoveFlagChannel: {
      with: { ...one, flag: 1024 },
      asks: `DELETE ${CHANNELS}/${channel.id}/flags/1024`,
    },
    fetchChannelGroupListByChannelId: {
      with: { ...one, ...page },
      asks: `GET ${ADMIN}/${channel.id}/groups?offset=0&limit=20`,
      ...groups,
    },
    updateChannelGroupChannelsFromBuildChannel: {
      with: { ...one, channelGroupIds: [] },
      asks: `PUT ${ADMIN}/${channel.id}/groups`,
      body: [],
      after: () => expect(buildChannelsOf(world).groupChannels).toEqual([]),
    },
    fetchChannelGroupList: {
      with: { ...game, ...page },
      asks: `GET ${GROUPS}?offset=0&limit=20`,
      ...groups,
    },
    fetchChannelGroupById: {
      with: ofGroup,
      asks: `GET ${GROUPS}/${group.id}`,
      headers: 'token only',
      reply: { name: 'Console' },
    },
    postNewChannelGroup: {
      with: { ...game, channelGroup: { name: 'PC' } },
      asks: `POST ${GROUPS}`,
      body: { name: 'PC' },
      reply: { name: 'PC', description: '' },
    },
    updateChannelGroup: {
      with: { ...ofGroup, channelGroup: { name: 'PC' } },
      asks: `PATCH ${GROUPS}/${group.id}`,
      body: { name: 'PC' },
      after: () => expect(group.name).toBe('PC'),
    },
    deleteChannelGroup: {
      with: ofGroup,
      asks: `DELETE ${GROUPS}/${group.id}`,
      after: () => expect(table.groups).toEqual([]),
    },
    fetchChannelGroupListByGroupIdList: {
      with: { ...ofGroup, ...page },
      asks: `GET ${GROUPS}/${group.id}/channels?offset=0&limit=20`,
      ...list,
    },
    updateChannelGroupChannelsFromGroup: {
      with: { ...ofGroup, channelIds: [] },
      asks: `PUT ${GROUPS}/${group.id}/channels`,
      body: [],
      after: () => expect(table.groupChannels).toEqual([]),
    },
    fetchChannelGroupMemberList: {
      with: { ...ofGroup, ...page },
      asks: `GET ${GROUPS}/${group.id}/members?offset=0&limit=20`,
      headers: 'token only',
      reply: { data: [] },
    },
    updateChannelGroupMember: {
      with: { ...ofGroup, userIds: ['u1'] },
      asks: `PUT ${GROUPS}/${group.id}/members`,
      body: ['u1'],
      after: () => expect(table.groupMembers).toEqual([{ groupId: group.id, userId: 'u1' }]),
    },
  }
})
