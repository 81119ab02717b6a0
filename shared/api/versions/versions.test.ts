import { expect, test } from 'vitest'

import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { GameVersionCodec, GetGameVersionListResponseCodec } from './records.ts'

const paging = { first: '', last: '', next: '', previous: '' }

checkOperations('versions', operations, ({ world }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  const version = comet.version('0.9', { branch_name: 'main' })
  const build = version.build()
  comet.version('empty', { branch_name: 'main' })
  const GAME = `/profiling/namespaces/${namespace}/games/${comet.id}`
  const VERSION = `${GAME}/versions/${version.id}`
  const game = { namespace, gameId: comet.id }
  const one = { ...game, gameVersionId: version.id }
  const gameVersionData = { selected_profile_name: '', version_string: '1.0' }
  const names = {
    with: { ...one, gameVersionData },
    body: { game_id: comet.id, ...gameVersionData },
    after: () => expect([version.row.version_string, build.row.game_version_name]).toEqual(['1.0', '1.0']),
  }
  const changeList = { author: 'Ada', description: 'Faster ships', game_version_id: version.id }
  const config = { auto_delete_enabled: true, game_id: comet.id, retention_period_days: 7 }
  const leavesOne = () => expect(world.versions.map((row) => row.version_string)).toEqual(['empty'])
  return {
    fetchGameVersions: [
      {
        with: { ...game, offset: 0, limit: 20 },
        asks: `GET ${GAME}/versions?offset=0&limit=20`,
        headers: 'token only',
        reply: { total_data: 2 },
      },
      {
        with: {
          ...game,
          offset: 0,
          limit: 20,
          additionalParams: {
            search: '0.',
            test: false,
            branchIds: new Set([1, 2]),
            platformIds: new Set<number>(),
            platformFlag: 1,
            startTime: '2020-01-01T00:00:00.000Z',
            endTime: '',
            sortBy: 'version_string:asc',
          },
        },
        asks:
          `GET ${GAME}/versions?offset=0&limit=20&search=0.&test=false&branchId=1%2C2&platformFlag=1` +
          '&startTime=2020-01-01T00%3A00%3A00.000Z&sortBy=version_string%3Aasc',
        headers: 'token only',
        reply: { data: [{ version_string: '0.9', total_builds: 1, builds: [{ id: build.id }] }] },
      },
      {
        with: {
          ...game,
          offset: 0,
          limit: 20,
          additionalParams: { platformIds: new Set([7, 3]), endTime: '2020-01-01T00:00:00.000Z' },
        },
        asks: `GET ${GAME}/versions?offset=0&limit=20&platformId=7%2C3&endTime=2020-01-01T00%3A00%3A00.000Z`,
        headers: 'token only',
        reply: { data: [] },
      },
      {
        with: {
          ...game,
          offset: 0,
          limit: 20,
          additionalParams: { search: '', platformFlag: 0, startTime: '', sortBy: '' },
        },
        asks: `GET ${GAME}/versions?offset=0&limit=20`,
        headers: 'token only',
        reply: { total_data: 2 },
      },
    ],
    createGameVersion: {
      with: { ...game, gameVersionData: { version_string: '1.0' } },
      asks: `POST ${GAME}/versions`,
      body: { version_string: '1.0' },
      reply: { version_string: '1.0', game_id: comet.id },
    },
    fetchGameVersion: {
      with: one,
      asks: `GET ${VERSION}`,
      reply: { total_builds: 1 },
      mayLack: ['branch_name', 'changelist', 'builds'],
    },
    updateGameVersion: { ...names, asks: `PUT ${VERSION}` },
    renameGameVersion: { ...names, asks: `PATCH ${VERSION}` },
    deleteGameVersion: { with: one, asks: `DELETE ${VERSION}`, after: leavesOne },
    bulkDeleteGameVersion: {
      with: { ...game, bulkDeleteData: { game_version_ids: [version.id] } },
      asks: `POST ${GAME}/versiondeletions`,
      body: { game_version_ids: [version.id] },
      after: leavesOne,
    },
    fetchAutoDeleteConfig: {
      with: game,
      asks: `GET ${GAME}/versiondeletions/config`,
      reply: { auto_delete_enabled: false },
    },
    createAutoDeleteConfig: {
      with: { ...game, bodyParams: config },
      asks: `POST ${GAME}/versiondeletions/config`,
      body: config,
    },
    fetchChangelists: {
      with: one,
      asks: `GET ${VERSION}/changelists`,
      headers: 'token only',
      reply: [],
    },
    createChangelist: {
      with: { ...one, changeList },
      asks: `POST ${VERSION}/changelists`,
      body: changeList,
      reply: [{ author: 'Ada' }],
    },
  }
})

test('a version list needs `total_data`, and the builds of a version may be null', () => {
  expect(GetGameVersionListResponseCodec.is({ data: [], paging })).toBe(false)
  expect(GetGameVersionListResponseCodec.is({ data: [], paging, total_data: 0 })).toBe(true)
  const texts = ['created_at', 'updated_at', 'id', 'game_id', 'version_string', 'selected_profile_name']
  const version = {
    ...Object.fromEntries([...texts, 'last_crash_date'].map((name) => [name, ''])),
    deleted_at: null,
    total_builds: 0,
    total_crashes: 0,
    total_sessions: 0,
    is_default: false,
  }
  expect(GameVersionCodec.is({ ...version, builds: null })).toBe(true)
})
