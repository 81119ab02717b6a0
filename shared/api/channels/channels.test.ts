import { expect, test } from 'vitest'

import { startStudio } from '../../../studio/studio.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { ChannelCodec, ChannelDetailCodec } from './records.ts'
import type { ChannelDetail } from './records.ts'

const detail: ChannelDetail = {
  id: 'c1',
  name: 'Nightly',
  description: '',
  created_at: '',
  updated_at: '',
  deleted_at: null,
  created_by: '',
  type: 'distribution',
  game_id: 'g1',
  public: false,
  archived: false,
  disable_auto_deletion: false,
  schedule_id: null,
  viewers: null,
  groups: null,
  external_share: false,
  is_default: false,
}

checkOperations('channels', operations, ({ world }) => {
  const { namespace } = world
  const ada = world.members[0]!
  const testers = world.group('Testers', [ada])
  const comet = world.game('Comet')
  const build = comet.build()
  const nightly = comet.channel('Nightly', { public: false, external_share: true })
  const friday = comet.playtest('Friday')
  const track = nightly.track('Desktop', build)
  const viewer = { channel_id: nightly.id, user_id: 'u1' }
  const group = { channel_id: nightly.id, group_id: testers.id, member_count: 1 }
  nightly.row.viewers.push(viewer)
  nightly.row.groups.push(group)
  nightly.subscribe(ada)

  const CHANNELS = `/channel/namespaces/${namespace}/games/${comet.id}/channels`
  const CHANNEL = `${CHANNELS}/${nightly.id}`
  const game = { namespace, gameId: comet.id }
  const one = { ...game, channelId: nightly.id }
  const newChannel = {
    name: 'Weekly',
    description: '',
    game_id: comet.id,
    public: true,
    archived: false,
    type: 'distribution' as const,
    external_share: false,
  }
  const renamed = { ...detail, name: 'Weekly' }
  const invitation = {
    link: 'https://www.example.com',
    sender_email_address: '',
    sender_user_id: '',
    recipient: [
      { recipient_email_address: 'mina', recipient_username: 'Mina', recipient_user_id: '' },
      { recipient_email_address: 'luis@a.example', recipient_username: 'Luis', recipient_user_id: '' },
    ],
  }
  const listed = { data: [{ id: nightly.id, member_count: 1 }], total_data: 1 }
  const page = { offset: 0, limit: 20 }
  return {
    fetchChannelList: [
      {
        with: { ...game, search: 'night', archived: false, withViewer: true, ...page },
        asks: `GET ${CHANNELS}/discovers?search=night&archived=false&withViewer=true&offset=0&limit=20`,
        reply: { data: [{ viewers: [viewer], groups: null }] },
      },
      {
        with: { ...game, url: `${CHANNELS}/discovers?offset=20&limit=20`, search: 'ignored' },
        asks: `GET ${CHANNELS}/discovers?offset=20&limit=20`,
        reply: { data: [], total_data: 2 },
      },
    ],
    fetchChannelAdminList: {
      with: { namespace, public: false },
      asks: `GET /channel/namespaces/${namespace}/channels?public=false`,
      reply: listed,
    },
    fetchChannelSubscribeByMe: {
      with: { ...game, type: 'distribution', archived: false },
      asks: `GET ${CHANNELS}/me?type=distribution&archived=false`,
      reply: listed,
      mayLack: ['member_count', 'playtest'],
      mayBeNull: ['platforms', 'viewers', 'groups', 'schedule_id'],
    },
    subscribeChannel: {
      with: { ...game, channelId: friday.id },
      asks: `POST ${CHANNELS}/${friday.id}/subscribe`,
      reply: { channel_id: friday.id, user_id: ada.userId },
      after: () => expect(world.subscriptions.length).toBe(2),
    },
    deleteChannelSubscribe: {
      with: one,
      asks: `DELETE ${CHANNEL}/subscribe`,
      reply: null,
      after: () => expect(world.subscriptions).toEqual([]),
    },
    createChannel: {
      with: { ...game, bodyParams: newChannel },
      asks: `POST ${CHANNELS}`,
      body: newChannel,
      reply: { ...newChannel, created_by: ada.userId },
    },
    fetchChannelById: [
      { with: one, asks: `GET ${CHANNEL}?`, reply: { viewers: null, groups: null } },
      {
        with: { ...one, withGroup: true, withViewer: true },
        asks: `GET ${CHANNEL}?withGroup=true&withViewer=true`,
        reply: { viewers: [viewer], groups: [group] },
      },
    ],
    updateChannel: {
      with: { ...one, bodyParams: renamed },
      asks: `PUT ${CHANNEL}`,
      body: renamed,
      reply: null,
      after: () => expect(nightly.row.name).toBe('Weekly'),
    },
    deleteChannel: {
      with: one,
      asks: `DELETE ${CHANNEL}`,
      after: () => expect([world.channels, world.tracks]).toEqual([[friday.row], []]),
    },
    createChannelViewer: {
      with: { ...one, bodyParams: { users: ['u2'] } },
      asks: `POST ${CHANNEL}/viewers`,
      body: { users: ['u2'] },
      reply: [{ channel_id: nightly.id, user_id: 'u2' }],
    },
    fetchChannelViewerList: {
      with: { ...one, ...page },
      asks: `GET ${CHANNEL}/viewers?offset=0&limit=20`,
      reply: { data: [viewer] },
    },
    deleteChannelViewer: [
      {
        with: { ...one, userId: 'u1', remoteDelete: false },
        asks: `DELETE ${CHANNEL}/viewers/u1?remoteDelete=false`,
        reply: null,
        after: () => expect(nightly.row.viewers).toEqual([]),
      },
      {
        with: { ...one, userId: 'u1', remoteDelete: null },
        asks: `DELETE ${CHANNEL}/viewers/u1?`,
        reply: null,
      },
    ],
    createChannelGroupViewer: {
      with: { ...one, bodyParams: { groups: [testers.id] } },
      asks: `POST ${CHANNEL}/groups`,
      body: { groups: [testers.id] },
      reply: [{ group_id: testers.id }],
    },
    fetchChannelGroupList: { with: one, asks: `GET ${CHANNEL}/groups?`, reply: { data: [group] } },
    deleteChannelGroup: {
      with: { ...one, groupId: testers.id, remoteDelete: true },
      asks: `DELETE ${CHANNEL}/groups/${testers.id}?remoteDelete=true`,
      reply: null,
      after: () => expect(nightly.row.groups).toEqual([]),
    },
    fetchChannelSubscriber: {
      with: one,
      asks: `GET ${CHANNEL}/subscribers?`,
      reply: { data: [{ user_id: ada.userId }] },
    },
    fetchChannelSubscriberCount: {
      with: one,
      asks: `GET ${CHANNEL}/subscribers/count?`,
      reply: { total_data: 1 },
    },
    fetchChannelViewerCount: {
      with: one,
      asks: `GET ${CHANNEL}/viewers/count?`,
      reply: { total_data: 1 },
    },
    fetchChannelGroupViewerCount: {
      with: one,
      asks: `GET ${CHANNEL}/groups/count?`,
      reply: { total_data: 1 },
    },
    fetchGroupChannelCount: {
      with: { namespace, groupId: 'other' },
      asks: `GET /channel/namespaces/${namespace}/groups/channels/count?groupId=other`,
      reply: { total_data: 0 },
    },
    fetchListChannelTrackBuilds: {
      with: { ...one, offset: 0, limit: 1 },
      asks: `GET ${CHANNEL}/builds?offset=0&limit=1`,
      reply: { data: [{ build_id: build.id, track_id: track.id }] },
    },
    InviteBulkChannel: {
      with: { ...one, bodyParams: invitation },
      asks: `POST ${CHANNEL}/invites`,
      body: invitation,
      reply: { errors: [{ recipient_username: 'Mina' }] },
      mayBeNull: ['errors'],
    },
    shareChannel: {
      with: { ...one, bodyParams: { emails: ['press@a.example'] } },
      asks: `POST ${CHANNEL}/share`,
      body: { emails: ['press@a.example'] },
    },
  }
})

test.each([
  ['without counts', {}, true],
  ['without viewers', { viewers: undefined }, false],
  ['without "is_default"', { is_default: undefined }, false],
  ['without a playtest', { playtest: null }, true],
])('a channel %s', (_, fields, passes) => {
  expect(ChannelCodec.is({ ...detail, ...fields })).toBe(passes)
  expect(ChannelDetailCodec.is({ ...detail, ...fields })).toBe(passes)
})

test.each([
  ['nothing', { status: 204 }, 'Right'],
  ['null', { status: 200, body: 'null' }, 'Right'],
  ['the channel', { status: 200, body: detail }, 'Left'],
])('a channel update whose reply is %s', async (_, answer, outcome) => {
  const studio = await startStudio()
  studio.faults.next('PUT *', answer)
  const of = { apiParam: studio.apiParam(), namespace: 'northlight', gameId: 'g1', channelId: 'c1' }
  const result = await operations.updateChannel({ ...of, bodyParams: detail })
  await studio.stop()
  expect(result._tag).toBe(outcome)
})
