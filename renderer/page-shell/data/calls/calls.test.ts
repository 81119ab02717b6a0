import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { NIMBREL_ROLES } from '../../../foundation/roles/roles.ts'
import { scriptBackend } from '../scripted-backend.ts'
import type { ScriptedReply } from '../scripted-backend.ts'
import {
  deleteChannelGroupWithRetry,
  deleteChannelWithRetry,
  fetchChannelByIdWithRetry,
  updateChannelGroupChannelsFromBuildChannelWithRetry,
  updateChannelGroupChannelsFromGroupWithRetry,
  updateChannelGroupMemberWithRetry,
  updateChannelListMyAccountWithRetry,
} from './build-channels.ts'
import { admitGroups, admitPeople, removeGroup, removePerson } from './channels.ts'
import { updateTrackHeadBuildAndPostDiffRequestWithRetry } from './head-build.ts'
import { deleteSeenGame } from './games.ts'
import { askEach, isLostConnection } from './in-bulk.ts'
import { fetchDefaultLaunchArgsV2 } from './launch-arguments.ts'
import { fetchMappedBasicAndStatusWithRetry, fetchMappedSmartBuildManifestBulk } from './manifests.ts'
import { fetchTrackBuildByIdBulkWithRetry, fetchTrackByIdBulksWithRetry } from './tracks.ts'
import { fetchGameVersionsBulkByIds } from './versions.ts'

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

function script(replies: Record<string, ScriptedReply>, options?: { roles: string[] }) {
  const { apiAsyncParam, asked } = scriptBackend(replies, options)
  return { asked, game: { apiAsyncParam, namespace: 'n', gameId: 'g' } }
}

async function settle<T>(call: Promise<T>): Promise<T> {
  await vi.runAllTimersAsync()
  return call
}
const refusal = (code: number) => ({ left: { load: { data: { code } } } })

const time = '2027-01-04T09:00:00Z'
const makeTrack = (id: string) => ({
  id,
  name: id,
  channel_id: 'c',
  game_id: 'g',
  platform_id: 1,
  created_at: time,
  updated_at: time,
  deleted_at: null,
  launch_argument: '',
  pre_script: '',
  post_script: '',
  builds: [{ build_id: id, time, track_id: id }],
})

test.each<[string, Record<string, ScriptedReply>, object]>([
  ['leaves out what the backend does not have', { '/b': 404 }, { right: [{ id: 'a' }, { id: 'c' }] }],
  ['fails with the first failure in its order', { '/b': 500, '/c': 403 }, refusal(500)],
])('a list of ids %s', async (_, changes, expected) => {
  const { game } = script({ '/a': makeTrack('a'), '/b': makeTrack('b'), '/c': makeTrack('c'), ...changes })
  const tracks = await settle(fetchTrackByIdBulksWithRetry({ ...game, trackIds: ['a', 'b', 'c'] }))
  expect(tracks).toMatchObject(expected)
})

test("a version that the backend answers with a conflict isn't treated as missing", async () => {
  const { game } = script({ '/a': 409 })
  const versions = fetchGameVersionsBulkByIds({ ...game, gameVersionids: ['a'] })
  expect(await settle(versions)).toMatchObject(refusal(409))
})

test('each id is requested once, with a limit on parallel requests', async () => {
  let atOnce = 0
  let most = 0
  const ids = Array.from({ length: 40 }, (_, id) => id % 20)
  const ask = vi.fn(async (id: number) => {
    most = Math.max(most, ++atOnce)
    await new Promise((resolve) => setTimeout(resolve, 1))
    atOnce -= 1
    return id
  })
  expect(await settle(askEach(ids, ask))).toEqual(ids)
  expect([ask.mock.calls.length, most]).toEqual([20, 8])
})

test.each<[string, Record<string, ScriptedReply>, object]>([
  ['head builds fail to load only if all of them do', { '/a': 500, '/b': 500 }, refusal(500)],
  ['without tracks there are no head builds, which is no failure', {}, { right: [] }],
])('%s', async (_, heads, expected) => {
  const { game } = script(heads)
  const tracks = Object.keys(heads).map((path) => makeTrack(path.slice(1)))
  expect(await settle(fetchTrackBuildByIdBulkWithRetry({ ...game, tracks }))).toMatchObject(expected)
})

test('no manifest is requested for a plain build that is still uploading', async () => {
  const status = (version: string, word: string) => ({ appId: 'g', version, status: word })
  const statuses = [status('a', 'UPLOADING'), status('b', 'AVAILABLE')]
  const { game, asked } = script({ '/status': statuses, '/b/basic': 409 })
  const found = await settle(fetchMappedBasicAndStatusWithRetry({ ...game, buildIds: ['a', 'b', 'c'] }))
  expect(found._tag === 'Right' && Array.from(found.right, ([id, { basic }]) => [id, basic])).toEqual([
    ['a', null],
    ['b', null],
  ])
  expect(asked.filter((request) => request.endsWith('/basic'))).toHaveLength(1)
})

const loseConnection = () => {
  throw new TypeError('Failed to fetch')
}

test.each<[string, ScriptedReply, boolean]>([
  ['is unknown', 404, false],
  ['was lost with the connection', loseConnection, true],
])('a smart build whose manifest %s is left out, and the reason is reported', async (_, reply, isLost) => {
  const { game } = script({ '/a': reply })
  const onFailure = vi.fn()
  const found = await settle(fetchMappedSmartBuildManifestBulk({ ...game, buildId: ['a'], onFailure }))
  expect(found.right.size).toBe(0)
  expect(isLostConnection(onFailure.mock.calls[0]![0])).toBe(isLost)
})

test.each([
  ['administrators', [NIMBREL_ROLES.ADMIN], 'GET /profiling/admin/namespaces/n/games/g/channels/c'],
  ['other members', [NIMBREL_ROLES.USER], 'GET /profiling/namespaces/n/games/g/channels/c'],
])('%s use a path of their own', async (_, roles, request) => {
  const { game, asked } = script({}, { roles })
  await settle(fetchChannelByIdWithRetry({ ...game, channelId: 'c' }))
  expect(asked).toEqual([request])
})

const dated = { created_at: time, updated_at: time }
const gameRecord = {
  ...dated,
  id: 'g',
  name: 'Comet',
  description: '',
  deleted_at: null,
  organization: { ...dated, deleted_at: null, id: 'o', name: '', namespace: 'n' },
  game_setup_id: null,
  organization_id: '',
  external_game_id: '',
  third_party_platform_name: '',
  third_party_project_id: '',
  third_party_project_name: '',
  third_party_resolved_status: null,
  third_party_active_status: null,
  is_default: false,
}
const buildChannel = (id: string) => ({
  ...dated,
  id,
  name: id,
  head_id: null,
  flag: 0,
  platform_id: 1,
  platform_name: '',
})
const group = (id: string) => ({ ...dated, id, name: id, description: '' })
const pageOf = (data: unknown[]) => ({
  data,
  paging: { first: '', last: '', previous: '', next: '' },
  total_data: data.length,
})

type ListChange = (asked: never) => Promise<unknown>

test.each<[string, ListChange, end: string, now: object]>([
  ['members of a group', updateChannelGroupMemberWithRetry, '/members', pageOf(['old', 'theirs'])],
  [
    'channels of a group',
    updateChannelGroupChannelsFromGroupWithRetry,
    '/channels',
    pageOf(['old', 'theirs'].map(buildChannel)),
  ],
  [
    'groups of a channel',
    updateChannelGroupChannelsFromBuildChannelWithRetry,
    '/groups',
    pageOf(['old', 'theirs'].map(group)),
  ],
  ['channels that a member follows', updateChannelListMyAccountWithRetry, '/channels', ['old', 'theirs']],
])('a change of the %s keeps what a colleague has added', async (_, change, end, now) => {
  const sent: unknown[] = []
  const { game } = script({ [end]: (_url, body) => (body ? { sent: sent.push(body) } : now) })
  const asked = { ...game, channelId: 'c', channelGroupId: 'r', begun: ['old'], wanted: ['new'] }
  expect(await settle(change(asked as never))).toMatchObject({ _tag: 'Right' })
  expect(
    sent.map((body) => (Array.isArray(body) ? body : (body as { stream_ids: string[] }).stream_ids)),
  ).toEqual([['theirs', 'new']])
})

test.each<[string, ListChange, record: object]>([
  ['a build channel', deleteChannelWithRetry, buildChannel('c')],
  ['a group of build channels', deleteChannelGroupWithRetry, group('r')],
  ['a game', deleteSeenGame, gameRecord],
])('%s is only deleted if it still has the name that the member confirmed', async (_, remove, record) => {
  const { game, asked } = script({ '': (_url, _body) => record })
  const deletions = () => asked.filter((request) => request.startsWith('DELETE'))
  const place = { ...game, channelId: 'c', channelGroupId: 'r' }
  await settle(remove({ ...place, name: 'Before' } as never))
  expect(deletions()).toHaveLength(0)
  await settle(remove({ ...place, name: (record as { name: string }).name } as never))
  expect(deletions()).toHaveLength(1)
})

const CALCULATE = 'POST /buildinfo/admin/namespaces/n/diff/calculate/bulk'
const CHANGE = 'POST /channel/namespaces/n/games/g/tracks/t/builds'

test.each<[string, ScriptedReply, string, ScriptedReply, string[]]>([
  ['after requesting the differences', { diffcache: true }, 'old', {}, [CALCULATE, CHANGE]],
  [
    'while the differences are already being calculated',
    { diffcache: true },
    'old',
    409,
    [CALCULATE, CHANGE],
  ],
  ['only if the differences could be requested', { diffcache: true }, 'old', 500, [CALCULATE]],
  ['without differences if it has not changed', { diffcache: true }, 'new', {}, [CHANGE]],
  ['without differences if there is no configuration', 404, 'old', {}, [CHANGE]],
])('a track gets its new head build %s', async (_, config, oldNimbrelBuildId, calculated, requests) => {
  const head = { build_id: 'new', time, track_id: 't' }
  const { game, asked } = script({ '/config': config, '/bulk': calculated, '/builds': head })
  const change = { ...game, trackId: 't', oldNimbrelBuildId, newNimbrelBuildId: 'new' }
  const changed = await settle(updateTrackHeadBuildAndPostDiffRequestWithRetry(change))
  expect(asked.slice(1)).toEqual(requests)
  expect(changed).toMatchObject(requests.includes(CHANGE) ? { right: head } : refusal(500))
})

test.each([
  ['plain', false, { right: { defaultLaunchArguments: '' } }],
  ['smart', true, refusal(404)],
])('reading the default launch arguments of a %s build that has none', async (_, isSmartBuild, expected) => {
  const { game } = script({})
  const found = fetchDefaultLaunchArgsV2(game.apiAsyncParam, 'n', 'g', 'b', isSmartBuild)
  expect(await settle(found)).toMatchObject(expected)
})

const channel = {
  id: 'c',
  name: 'Nightly',
  description: '',
  created_at: time,
  updated_at: time,
  deleted_at: null,
  created_by: 'ada',
  type: 'distribution',
  game_id: 'g',
  public: false,
  archived: false,
  disable_auto_deletion: false,
  schedule_id: null,
  viewers: [{ channel_id: 'c', user_id: 'ada' }],
  groups: [{ channel_id: 'c', group_id: 'art', member_count: 3 }],
  external_share: false,
  is_default: false,
}
const admitted = (body: unknown) => {
  const { users = [], groups = [] } = body as { users?: string[]; groups?: string[] }
  return [
    ...users.map((user_id) => ({ channel_id: 'c', user_id })),
    ...groups.map((group_id) => ({ channel_id: 'c', group_id })),
  ]
}

type OneChannel = ReturnType<typeof script>['game'] & { channelId: string }

test.each<[string, (one: OneChannel) => Promise<unknown>, again: unknown[]]>([
  [
    'gives a person access again',
    (one) => admitPeople({ ...one, bodyParams: { users: ['ada', 'luis'] } }),
    [{ users: ['luis'] }],
  ],
  [
    'gives a group access again',
    (one) => admitGroups({ ...one, bodyParams: { groups: ['art', 'qa'] } }),
    [{ groups: ['qa'] }],
  ],
  [
    'removes the access of a person again',
    (one) => removePerson({ ...one, userId: 'ada' }),
    ['/viewers/ada'],
  ],
  ['removes the access of a group again', (one) => removeGroup({ ...one, groupId: 'art' }), ['/groups/art']],
  ['sends nothing if the access is still right', (one) => removePerson({ ...one, userId: 'luis' }), []],
])('after a colleague has saved the channel at the same moment, the hub %s', async (_, change, again) => {
  const sent: unknown[] = []
  const note = ({ pathname }: URL, body: unknown) => {
    sent.push(body ?? pathname.slice(pathname.indexOf('/c/') + 2))
    return body ? admitted(body) : 204
  }
  const ends = ['/viewers', '/groups', '/viewers/ada', '/viewers/luis', '/groups/art']
  const { game } = script({ '/c': channel, ...Object.fromEntries(ends.map((end) => [end, note])) })
  expect(await change({ ...game, channelId: 'c' })).toMatchObject({ _tag: 'Right' })
  expect(sent).toHaveLength(1)
  // The backend returns the channel as the colleague has saved it, with access for Ada and the group "art".
  await vi.advanceTimersByTimeAsync(500)
  expect(sent.slice(1)).toEqual(again)
})
