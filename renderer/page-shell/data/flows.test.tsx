import { QueryClientProvider } from '@tanstack/react-query'
import { MemoryRouter } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { makeQueryClient } from '../../foundation/backend/query-client.ts'
import { APIAsyncParamContext } from '../../foundation/bridge/api-async-param.tsx'
import { act, renderHook } from '../../foundation/testing/render.tsx'
import { useBuildList, useUpdateBuildStatusBuild } from './builds.ts'
import { useChannelViewerList } from './channels.ts'
import { useChangeDeviceGroupMembers, useUpdateDevice, useUpdateDeviceGroup } from './devices.ts'
import { statusFilterHelper, useDiscoverChannelPages } from './discovery.ts'
import { useUpdateLaunchArgument } from './launch-arguments.ts'
import { useAddGameSetupState } from './onboarding.ts'
import { useUnlinkUserAccount } from './replies/linked-accounts.ts'
import { useCreateGameVersionWithMultiplePlatformsBuild } from './replies/new-version.ts'
import { useTenantConfigs, useTenantFeatureFlags } from './replies/tenant.ts'
import { useSolstenGenreById } from './solsten.ts'
import { scriptBackend } from './scripted-backend.ts'
import type { ScriptedReply } from './scripted-backend.ts'
import { useCreateTrack, useUpdateTrack } from './tracks.ts'

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  localStorage.clear()
})

/**
 * Renders the hook on a page with this address. `run` does something and waits until all requests and timers have
 * ended.
 */
function use<Hook>(useHook: () => Hook, replies: Record<string, ScriptedReply>, address = '/') {
  const { apiAsyncParam, asked } = scriptBackend(replies)
  const client = makeQueryClient()
  const useAlone = () => useHook()
  const { result } = renderHook(useAlone, null, (node) => (
    <MemoryRouter initialEntries={[address]}>
      <QueryClientProvider client={client}>
        <APIAsyncParamContext value={apiAsyncParam}>{node}</APIAsyncParamContext>
      </QueryClientProvider>
    </MemoryRouter>
  ))
  const run = (work?: () => unknown) =>
    act(async () => {
      void work?.()
      await vi.runAllTimersAsync()
    })
  return { result, asked, run }
}

const game = { namespace: 'n', gameId: 'g' }
const paging = { first: '', last: '', previous: '', next: '' }

test('an account stays linked if a service refuses to delete its token', async () => {
  const { result, asked, run } = use(useUnlinkUserAccount, {
    '/caches': ({ pathname }) => (pathname.includes('crash') ? 403 : {}),
  })
  const account = { namespace: 'n', platformNamespace: 'p' }
  await run(() => result.current.mutate({ ...account, platformId: 'atlassian' }))
  expect([asked.length, result.current.error?.message !== undefined]).toEqual([2, true])
  await run(() => result.current.mutate({ ...account, platformId: 'okta' }))
  expect(asked.slice(2)).toEqual(['DELETE /iam/v3/public/namespaces/n/users/me/platforms/okta'])
})

const madeVersion = {
  id: 'v',
  branch_name: '',
  game_id: 'g',
  linked_game_version_id: null,
  linked_version_string: '',
  version_string: '1',
}
const madeBuild = {
  id: 'b',
  branch_id: null,
  created_at: '',
  updated_at: '',
  engine_id: 0,
  exe_size: 0,
  game_version_id: 'v',
  is_active: true,
  is_stable: '',
  pdb_age: 0,
  pdb_guid: '',
  pdb_size: 0,
  platform_id: 1,
  stream_ids: [],
}

test('a version gets the builds of all platforms except the failed one, which is reported', async () => {
  const made: unknown[] = []
  const { result, run } = use(useCreateGameVersionWithMultiplePlatformsBuild, {
    '/versions': (_url, body) => (body ? madeVersion : { data: [], paging, total_data: 0 }),
    '/builds': (_url, body) => {
      const { platform_name } = body as { platform_name: string }
      if (platform_name === 'ps5') return 500
      made.push(platform_name)
      return madeBuild
    },
  })
  const platforms = ['win', 'ps5', 'mac'].map((name) => ({ name, architecture: 'x64' }))
  const onError = vi.fn()
  await run(() =>
    result.current.mutate(
      { ...game, versionString: '1', newBuildName: ' ', platforms: platforms as never },
      { onError },
    ),
  )
  expect(made).toEqual(['win', 'mac'])
  expect(onError).toHaveBeenCalledWith({ kind: 'CREATE_BUILD_FAILED', errorMessage: '' })
})

test.each([
  ['leads nowhere', ''],
  ['leads to the same page again', '/viewers?limit=20&offset=20'],
])(
  'the next page begins where its link says, and there is no next page if the last link %s',
  async (_, last) => {
    const viewer = (user_id: string) => ({ channel_id: 'c', user_id })
    const { result, asked, run } = use(useChannelViewerList, {
      '/viewers': ({ searchParams }) =>
        searchParams.get('offset') === '20'
          ? { data: [viewer('b'), viewer('c')], paging: { ...paging, next: last } }
          : { data: [viewer('a'), viewer('b')], paging: { ...paging, next: '/viewers?limit=20&offset=20' } },
    })
    const channel = { ...game, channelId: 'c' }
    await run(() => result.current.fetchData(channel))
    await run(() => result.current.fetchNext(channel))
    await run(() => result.current.fetchNext(channel))
    const shown = () => result.current.data?.data.map(({ user_id }) => user_id)
    expect(shown()).toEqual(['a', 'b', 'c'])
    expect(asked).toHaveLength(2)
    // After a lost network, for example, members don't have to scroll to the same place again.
    await run(() => result.current.fetchData(channel, { keepsData: true }))
    expect(shown()).toEqual(['a', 'b', 'c'])
    expect(asked).toHaveLength(4)
  },
)

test.each([
  ['?status=open,archived&type=all', 'archived=true&status='],
  [
    '?status=open,upcoming&type=playtest&sort=name:asc',
    'archived=false&status=open%2Cupcoming&type=playtest&sortBy=name%3Aasc',
  ],
  ['?search=a', 'archived=false&search=a&status=completed'],
  ['', null],
])('discovery at the address "%s" sends the query %s', async (address, query) => {
  statusFilterHelper.setStatusFilter('completed')
  const queries: string[] = []
  const { run } = use(
    () => useDiscoverChannelPages(game),
    {
      '/discovers': ({ search }) => {
        queries.push(search)
        return { data: [], paging }
      },
    },
    `/games/g${address}`,
  )
  await run()
  expect(queries).toEqual(query === null ? [] : [`?${query}&offset=0&limit=20`])
})

test('builds of both kinds get their status, and after a failure the known statuses stay', async () => {
  const replies: Record<string, ScriptedReply> = {
    '/builds/g/status': [{ appId: 'g', version: 'plain', status: 'UPLOADING' }],
  }
  const { result, asked, run } = use(useBuildList, replies)
  const builds = [{ id: 'plain' }, { id: 'smart', flag: 1024 }]
  await run(() => result.current.fetchBulkBuildStatus({ ...game, builds }))
  const known = { buildInfoStatusMap: new Map([['plain', 'UPLOADING']]), smartBuildStatusMap: new Map() }
  expect(result.current).toMatchObject({ isFetching: false, buildStatus: known })
  expect(asked.some((request) => request.endsWith('/builds/smart'))).toBe(true)

  replies['/builds/g/status'] = 403
  await run(() => result.current.fetchBulkBuildStatus({ ...game, builds }))
  expect(result.current).toMatchObject({ isFetching: false, buildStatus: known })
})

test('"no such genre" is a reply, unlike a reply that is still missing', async () => {
  const { result, run } = use(useSolstenGenreById, {
    '/genres': { code: 200, message: '', data: { genres: [] } },
  })
  expect(result.current.responseData).toBeNull()
  await run(() => result.current.fetchData({ namespace: 'n', genreId: 'x' }))
  expect(result.current.responseData).toEqual({ data: null, error: null })
})

test('changed studio settings show at once, and the others stay as they were', async () => {
  const config = {
    target_platforms: [],
    max_data_storage: 1,
    max_data_transfer: 2,
    data_limit_email_receivers: [],
    enable_inactive_account_flag: false,
    inactive_account_duration_in_days: 3,
    inactive_account_id_exclusions: [],
  }
  const { result, run } = use(useTenantConfigs, { '/configs': { namespace: 'n', config } })
  const change = { namespace: 'n', config: { max_data_storage: 9 } }
  await run(() => result.current.addConfigs(change))
  expect(result.current.data).toBeNull()
  await run(() => result.current.fetchData({ namespace: 'n' }))
  await run(() => result.current.addConfigs(change))
  expect(result.current.data?.config).toEqual({ ...config, max_data_storage: 9 })
})

test("the studio's feature flags are stored for the next start", async () => {
  const replies = { '/feature-flags': { namespace: 'n', feature_flag: { solsten: true } } }
  const first = use(useTenantFeatureFlags, replies)
  expect(first.result.current.data).toBeNull()
  await first.run(() => first.result.current.fetchData({ namespace: 'n' }))
  expect(localStorage.getItem('user-feature-flag')).toBe('null')
  expect(use(useTenantFeatureFlags, {}).result.current).toMatchObject({
    data: { solsten: true },
    userFeatureFlag: null,
  })
})

const dated = { created_at: '', updated_at: '', deleted_at: null }
const named = { ...dated, name: 'old', description: '', platform_id: 1, game_id: 'g' }
const track = { ...named, id: 't', channel_id: 'c', launch_argument: '', pre_script: '', post_script: '' }
const renamed = { begun: { name: 'old' }, wanted: { name: 'new' } }
const build = {
  ...madeBuild,
  build_name: '',
  platform_name: '',
  platform_architecture: '',
  engine_name: '',
  engine_version: '',
  total_sessions: 0,
  flag: 0,
  release_notes: '',
  release_status: '',
  is_default: false,
}

type Change = () => { mutate(params: never, callbacks: object): unknown }

test.each<[string, Change, change: object, Record<string, ScriptedReply>]>([
  ['a track', useUpdateTrack, { trackId: 't', ...renamed }, { '/t': { ...track, builds: [] } }],
  [
    'a devkit',
    useUpdateDevice,
    { deviceId: 'd', ...renamed },
    { '/d': { ...named, id: 'd', ip_address: '' } },
  ],
  [
    'a group of devkits',
    useUpdateDeviceGroup,
    { deviceGroupId: 'r', ...renamed },
    { '/r': { ...named, id: 'r', total_members: 0 } },
  ],
  [
    'the devkits in a group',
    useChangeDeviceGroupMembers,
    { deviceGroupId: 'r', added: ['d'] },
    { '/members': { members: [] } },
  ],
  [
    'shared launch arguments',
    useUpdateLaunchArgument,
    { presetId: 'p', ...renamed },
    { '/p': {}, '': { data: [{ ...named, id: 'p', value: '' }], paging, total_data: 1 } },
  ],
  [
    'the statuses of a build',
    useUpdateBuildStatusBuild,
    { buildId: 'b', begun: [], wanted: ['gold'] },
    { '/status': {}, '/b': build },
  ],
])(
  'a change of %s is sent again if a colleague overwrites it with the old record',
  async (_, useChange, ...rest) => {
    const [change, replies] = rest
    const { result, asked, run } = use(useChange, replies)
    const [onSuccess, onRepaired] = [vi.fn(), vi.fn()]
    await run(() => result.current.mutate({ ...game, ...change, onRepaired } as never, { onSuccess }))
    // This backend always returns the old record, so the hub sends its change three times.
    expect(asked.filter((request) => !request.startsWith('GET'))).toHaveLength(3)
    expect(onSuccess).toHaveBeenCalledTimes(1)
    expect(onRepaired).toHaveBeenCalledTimes(2)
  },
)

test.each<[string, Change, change: object, read: string]>([
  ['a track', useCreateTrack, { name: 'PC', platform_id: 1, channel_id: 'c' }, '/c'],
  ['a game set-up', useAddGameSetupState, { bodyParams: {}, begun: { id: null }, userId: 'ada' }, '/latest'],
])('the request that precedes the creation of %s has none of its fields', async (_, useChange, ...rest) => {
  const [change, read] = rest
  const queries: string[] = []
  const { result, run } = use(useChange, {
    [read]({ search }: URL) {
      queries.push(search)
      return 404
    },
  })
  await run(() => result.current.mutate({ ...game, ...change } as never, {}))
  expect(queries).toEqual([''])
})
