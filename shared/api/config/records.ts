/** Settings of a namespace and of its games: API keys, launch-argument presets and optional features. */
import { boolean, list, nullable, number, optional, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { confidential } from '../../request/confidential.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'

export const PermissionCodec = record({ action: number, resource: text }, 'Permission')
export type Permission = TypeOf<typeof PermissionCodec>

export const ApiKeyCodec = confidential(
  record(
    {
      created_at: text,
      /** Null while the key is valid. */
      deleted_at: nullable(text),
      gameId: text,
      id: text,
      /** The secret with which a game's tools call the backend. */
      key: text,
      name: text,
      namespace: text,
      updated_at: text,
      permissions: list(PermissionCodec),
    },
    'ApiKey',
  ),
)
export type ApiKey = TypeOf<typeof ApiKeyCodec>

export const ApiKeyListResponseCodec = ResponseBodyWithPagination(list(ApiKeyCodec))

export const GlobalGameConfigCodec = record(
  {
    enable_external_symbol_server: boolean,
    external_symbol_server_url: text,
    game_id: text,
    /** Whether a build that is deleted in the backend is also uninstalled from members' machines. */
    uninstall_after_build_is_deleted: boolean,
    enable_hitch_reporter: optional(boolean),
    /** Only a frame rate below this value counts as a hitch. */
    hitch_min_fps: optional(number),
    /** Shorter drops of the frame rate are no hitches. */
    hitch_min_duration_ms: optional(number),
  },
  'GlobalGameConfig',
)
export type GlobalGameConfig = TypeOf<typeof GlobalGameConfigCodec>

export const launchArgumentPresetCodec = record(
  {
    created_at: text,
    deleted_at: nullable(text),
    game_id: text,
    id: text,
    /** Unique within the game. */
    name: text,
    platform_id: number,
    updated_at: nullable(text),
    /** All launch arguments in one string. */
    value: text,
  },
  'LaunchArgumentPreset',
)
export type LaunchArgumentPreset = TypeOf<typeof launchArgumentPresetCodec>

export const launchArgumentListResponseCodec = ResponseBodyWithPagination(list(launchArgumentPresetCodec))

export const NamespaceConfigHackCodec = record(
  {
    /** Whether the hub asks the backend to prepare a diff cache when the head build of a track or channel changes. */
    diffcache: boolean,
    solsten: optional(boolean),
    kelvo_connect: optional(boolean),
  },
  'NamespaceConfigHack',
)
