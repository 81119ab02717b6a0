/** Versions of a game, which contain its builds, and the source-control changes behind them. */
import { boolean, list, nullable, number, optional, optionalOrNull, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'
import { BuildCodec, BuildWithFlagCodec } from '../builds/records.ts'

export const ChangelistCodec = record(
  {
    author: text,
    created_at: text,
    deleted_at: nullable(text),
    description: text,
    game_version_id: text,
    id: number,
    time: text,
    updated_at: text,
  },
  'Changelist',
)
export type Changelist = TypeOf<typeof ChangelistCodec>

export const GetChangelistResponseCodec = list(ChangelistCodec)

export const CreateChangeListParamsCodec = record(
  { author: text, description: text, game_version_id: text },
  'CreateChangeListParams',
)
export type CreateChangeListParams = TypeOf<typeof CreateChangeListParamsCodec>

export const GameBuildVersionCodec = BuildCodec

export const GameVersionCodec = record(
  {
    created_at: text,
    updated_at: text,
    deleted_at: nullable(text),
    id: text,
    game_id: text,
    /** The name of the version. */
    version_string: text,
    selected_profile_name: text,
    total_builds: number,
    total_crashes: number,
    total_sessions: number,
    last_crash_date: text,
    is_default: boolean,
    branch_name: optional(text),
    changelist: optional(ChangelistCodec),
    builds: optionalOrNull(list(GameBuildVersionCodec)),
  },
  'GameVersion',
)
export type GameVersion = TypeOf<typeof GameVersionCodec>

/** Versions in lists that include their builds. The builds' flags distinguish smart builds from plain ones. */
export const VersionSubAttrBuildsCodec = record({ builds: list(BuildWithFlagCodec) }, 'VersionSubAttrBuilds')
export const VersionSubAttrChangeListCodec = record(
  { changelist: ChangelistCodec },
  'VersionSubAttrChangeList',
)

export const GetGameVersionListResponseCodec = record(
  { ...ResponseBodyWithPagination(list(GameVersionCodec)).fields, total_data: number },
  'GetGameVersionListResponse',
)
export type GetGameVersionListResponse = TypeOf<typeof GetGameVersionListResponseCodec>

export const PostGameVersionParamsDataCodec = record(
  { version_string: text, branch_name: optional(text), linked_version_string: optional(text) },
  'PostGameVersionParamsData',
)
export type PostGameVersionParamsData = TypeOf<typeof PostGameVersionParamsDataCodec>

export const PostGameVersionResponseCodec = record(
  {
    branch_name: text,
    game_id: text,
    id: text,
    linked_game_version_id: nullable(text),
    linked_version_string: text,
    version_string: text,
  },
  'PostGameVersionResponse',
)

export const GameVersionDeletionConfigCodec = record(
  { auto_delete_enabled: boolean, game_id: text, retention_period_days: number },
  'GameVersionDeletionConfig',
)
export type GameVersionDeletionConfig = TypeOf<typeof GameVersionDeletionConfigCodec>
