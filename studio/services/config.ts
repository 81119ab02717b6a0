/** Settings of a namespace and of its games: API keys, game configurations and launch-argument presets. */
import { GlobalGameConfigCodec, PermissionCodec } from '../../shared/api/config/records.ts'
import type { ApiKey, GlobalGameConfig, LaunchArgumentPreset } from '../../shared/api/config/records.ts'
import { anyRecord, list, number, optional, record, text } from '../../shared/core/codec.ts'
import { bodyOf, errorCodes, existing, onlyFor, cutPage, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { contributors } from '../world/roles.ts'
import { perWorld } from '../world/world.ts'
import type { World } from '../world/world.ts'
import { gameOf } from './named-rows.ts'

const keys = '/config/namespaces/{namespace}/apikeys'
const game = '/config/namespaces/{namespace}/games/{gameId}'
const presets = `${game}/launch-presets`

/**
 * Holds the state behind the whole service, one set per world. The lists are changed in place by
 * push and splice, so the accessors below must return the arrays themselves and not copies.
 */
const settingsOf = perWorld(() => ({
  apiKeys: [] as ApiKey[],
  presets: [] as LaunchArgumentPreset[],
  games: new Map<string, GlobalGameConfig>(),
}))

export const apiKeysOf = (world: World): ApiKey[] => settingsOf(world).apiKeys
export const presetsOf = (world: World): LaunchArgumentPreset[] => settingsOf(world).presets

/** The game's configuration. Tests may change the returned object. */
export function gameConfigOf(world: World, gameId: string): GlobalGameConfig {
  const { games } = settingsOf(world)
  // These defaults apply until the game's configuration is first changed.
  const config = games.get(gameId) ?? {
    enable_external_symbol_server: false,
    external_symbol_server_url: '',
    game_id: gameId,
    uninstall_after_build_is_deleted: false,
    enable_hitch_reporter: true,
    hitch_min_fps: 30,
    hitch_min_duration_ms: 500,
  }
  // Storing the defaults on the first read makes later calls return the same object, so changes
  // made to it last.
  games.set(gameId, config)
  return config
}

const KeyCodec = record({ gameId: text, name: text, permissions: optional(list(PermissionCodec)) })
const PresetCodec = record({ name: text, value: text, platform_id: number })

/**
 * API keys belong to a namespace, while configurations and presets belong to a game. Keys and
 * presets are rows in lists, found by `keyOf` and `presetOf`; a configuration is never created by
 * a request of its own, since `gameConfigOf` makes it on first use.
 */
export const config = defineService('config', {
  [`GET ${keys}`]: onlyFor(['admin'], (call) =>
    cutPage(
      call,
      apiKeysOf(call.world).filter(({ namespace }) => namespace === call.path.namespace),
    ),
  ),
  [`POST ${keys}`]: onlyFor(['admin', 'developer'], (call) => {
    const { world, path } = call
    const { gameId, name, permissions = [] } = bodyOf(call, KeyCodec)
    // The id and the key come from two different labels, so they are separate values. The key is
    // stored without hyphens, and omitted permissions become an empty list.
    const key: ApiKey = {
      id: world.newId(`api key ${name}`),
      key: world.newId(`secret of api key ${name}`).replaceAll('-', ''),
      gameId,
      name,
      permissions,
      namespace: path.namespace,
      created_at: world.time(),
      updated_at: world.time(),
      deleted_at: null,
    }
    apiKeysOf(world).push(key)
    return key
  }),
  [`PUT ${keys}/{keyId}`]: onlyFor(['admin'], (call) => {
    // The key is looked up before the body is decoded, so an unknown key is reported first. The
    // new time comes last and so overrides anything before it.
    Object.assign(keyOf(call), bodyOf(call, KeyCodec), { updated_at: call.world.time() })
  }),
  [`DELETE ${keys}/{keyId}`]: onlyFor(['admin'], (call) => {
    const rows = apiKeysOf(call.world)
    // `keyOf` returns the row from this same list, or refuses the request. `indexOf` therefore
    // can't yield -1, with which `splice` would remove the last key.
    rows.splice(rows.indexOf(keyOf(call)), 1)
  }),

  [`GET ${game}/configs`]: (call) => gameConfigOf(call.world, gameOf(call).id),
  [`POST ${game}/configs`]: onlyFor(['admin', 'developer'], (call) => {
    const current = gameConfigOf(call.world, gameOf(call).id)
    // Allows partial changes: a body with just `hitch_min_fps: 20` keeps the minimum duration of
    // 500. The game id is set last so that the body can't move the configuration to another game.
    const changed = { ...current, ...bodyOf(call, anyRecord), game_id: current.game_id }
    // The merged record is checked as a whole, in the form of a call body, before it is written.
    // If it is refused, the stored configuration stays unchanged. Assigning to `current` keeps the
    // object that others may already hold.
    return Object.assign(current, bodyOf({ body: changed }, GlobalGameConfigCodec))
  }),

  [`GET ${presets}`]: (call) => {
    const { id } = gameOf(call)
    return cutPage(
      call,
      presetsOf(call.world).filter(({ game_id }) => game_id === id),
    )
  },
  [`POST ${presets}`]: onlyFor(contributors, (call) => {
    const { world } = call
    const body = bodyOf(call, PresetCodec)
    const gameId = gameOf(call).id
    // `addPreset` doesn't check names itself, so the route has to do it first.
    refuseKnownName(world, gameId, body.name)
    return addPreset(world, gameId, body)
  }),
  [`PUT ${presets}/{presetId}`]: onlyFor(contributors, (call) => {
    const { name, value, platform_id } = bodyOf(call, PresetCodec)
    const preset = presetOf(call)
    // Passing the preset itself lets its value change while its name stays the same.
    refuseKnownName(call.world, preset.game_id, name, preset)
    Object.assign(preset, { name, value, platform_id, updated_at: call.world.time() })
  }),
  [`DELETE ${presets}/{presetId}`]: onlyFor(contributors, (call) => {
    const rows = presetsOf(call.world)
    rows.splice(rows.indexOf(presetOf(call)), 1)
  }),
})

/** `addPreset(world, comet.id, { name: 'Debug', value: '-debug', platform_id: 7 })` */
export function addPreset(
  world: World,
  gameId: string,
  { name, value, platform_id }: Pick<LaunchArgumentPreset, 'name' | 'value' | 'platform_id'>,
): LaunchArgumentPreset {
  // `updated_at` stays null until the first change, unlike that of an API key, which starts with
  // the time of creation.
  const preset = {
    id: world.newId(`preset ${name}`),
    game_id: gameId,
    name,
    value,
    platform_id,
    created_at: world.time(),
    updated_at: null,
    deleted_at: null,
  }
  presetsOf(world).push(preset)
  return preset
}

/**
 * A key is found just within the namespace of the path, so the id of another namespace's key
 * counts as missing.
 */
const keyOf = ({ world, path }: Call<'namespace' | 'keyId'>): ApiKey =>
  existing(
    apiKeysOf(world).find(({ id, namespace }) => id === path.keyId && namespace === path.namespace),
    'api key',
  )

/**
 * The game is resolved once a preset's id matches, so an unknown preset id is reported as a
 * missing preset without looking at the game.
 */
const presetOf = (call: Call<'namespace' | 'gameId' | 'presetId'>): LaunchArgumentPreset =>
  existing(
    presetsOf(call.world).find(({ id, game_id }) => id === call.path.presetId && game_id === gameOf(call).id),
    'preset',
  )

/**
 * Preset names are unique within a game; two games may use the same name.
 */
function refuseKnownName(world: World, gameId: string, name: string, except?: LaunchArgumentPreset): void {
  const isKnown = presetsOf(world).some(
    (preset) => preset !== except && preset.game_id === gameId && preset.name === name,
  )
  if (isKnown) refuse(409, errorCodes.conflict, 'the preset name already exists')
}
