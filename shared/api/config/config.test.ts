import { expect, test } from 'vitest'

import { apiKeysOf, gameConfigOf, presetsOf } from '../../../studio/services/config.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import { decode, describeMismatches } from '../../core/codec.ts'
import { isLeft } from '../../core/result.ts'
import * as operations from './operations.ts'
import { ApiKeyListResponseCodec, GlobalGameConfigCodec, NamespaceConfigHackCodec } from './records.ts'

const times = { created_at: '', updated_at: '', deleted_at: null }
const key = { id: 'k1', key: 'a secret', name: 'Comet', namespace: 'studio', permissions: [], ...times }

checkOperations('config', operations, ({ world }) => {
  const { namespace } = world
  const gameId = world.game('Comet').id
  const preset = { id: 'p1', game_id: gameId, name: 'Debug', value: '-debug', platform_id: 7, ...times }
  apiKeysOf(world).push({ ...key, gameId, namespace })
  presetsOf(world).push(preset)
  const CONFIG = `/config/namespaces/${namespace}`
  const GAME = `${CONFIG}/games/${gameId}`
  const game = { namespace, gameId }
  const changes = { name: 'Release', value: '', platform_id: 7 }
  const permissions = [{ action: 2, resource: 'BUILD' }]
  return {
    createApiKey: {
      with: { ...game, name: 'Comet' },
      asks: `POST ${CONFIG}/apikeys`,
      body: { gameId, name: 'Comet' },
      reply: { gameId, permissions: [] },
    },
    fetchApiKeyList: { with: { namespace }, asks: `GET ${CONFIG}/apikeys?`, reply: { data: [{ id: 'k1' }] } },
    deleteApiKey: {
      with: { namespace, apiKeyId: 'k1' },
      asks: `DELETE ${CONFIG}/apikeys/k1`,
      after: () => expect(apiKeysOf(world)).toEqual([]),
    },
    updateApiKey: {
      with: { ...game, apiKeyId: 'k1', name: 'Tools', permissions },
      asks: `PUT ${CONFIG}/apikeys/k1`,
      body: { gameId, name: 'Tools', permissions },
      after: () => expect(apiKeysOf(world)).toMatchObject([{ name: 'Tools', permissions }]),
    },
    fetchGameConfig: { with: game, asks: `GET ${GAME}/configs`, reply: { game_id: gameId } },
    createGameConfig: {
      with: { ...game, uninstall_after_build_is_deleted: true },
      asks: `POST ${GAME}/configs`,
      body: { uninstall_after_build_is_deleted: true },
      reply: { uninstall_after_build_is_deleted: true },
      after: () => expect(gameConfigOf(world, gameId).uninstall_after_build_is_deleted).toBe(true),
    },
    fetchLaunchArgumentList: {
      with: game,
      asks: `GET ${GAME}/launch-presets?`,
      reply: { data: [{ name: 'Debug' }] },
    },
    createLaunchArgumentPreset: {
      with: { ...game, body: { ...changes, game_id: gameId } },
      asks: `POST ${GAME}/launch-presets`,
      body: { ...changes, game_id: gameId },
      reply: changes,
    },
    updateLaunchArgumentPreset: {
      with: { ...game, presetId: 'p1', body: changes },
      asks: `PUT ${GAME}/launch-presets/p1`,
      body: changes,
      after: () => expect(presetsOf(world)).toMatchObject([changes]),
    },
    deleteLaunchArgumentPreset: {
      with: { ...game, presetId: 'p1' },
      asks: `DELETE ${GAME}/launch-presets/p1`,
      after: () => expect(presetsOf(world)).toEqual([]),
    },
    fetchNamespaceConfigHack: {
      with: { namespace },
      asks: `GET /cdn/config/namespaces/${namespace}/config`,
      headers: 'token only',
      moreHeaders: { pragma: 'no-cache', 'cache-control': 'no-cache' },
      reply: { diffcache: true },
      mayLack: ['solsten', 'kelvo_connect'],
    },
  }
})

test('the mismatch report of an API key list names the wrong field but contains no key', () => {
  const paging = { first: '', last: '', next: '', previous: '' }
  const wrong = decode(ApiKeyListResponseCodec, { data: [{ ...key, gameId: 5 }], paging })
  const report = isLeft(wrong) ? describeMismatches(wrong.left) : ''
  expect(report).toContain('gameId: string')
  expect(report).not.toContain('a secret')
})

test('a game’s hitch settings are optional, a namespace’s `diffcache` is required', () => {
  const config = {
    enable_external_symbol_server: false,
    external_symbol_server_url: '',
    game_id: 'g1',
    uninstall_after_build_is_deleted: false,
  }
  expect(GlobalGameConfigCodec.is(config)).toBe(true)
  expect(NamespaceConfigHackCodec.is({ solsten: true })).toBe(false)
})
