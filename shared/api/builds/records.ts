/** Builds of a game's versions, with the platforms, statuses and source branches that they refer to. */
import { boolean, list, nullable, number, oneOf, optional, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { confidential } from '../../request/confidential.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'

export const BuildStatusCodec = record(
  {
    id: text,
    name: text,
    /** The value that builds store for this status. "tbd" is the built-in status that is shown as "Not set". */
    cli_option: text,
    /** A CSS colour such as "#A61D24". */
    colour: text,
    /** False for statuses that the studio has added. */
    is_default: boolean,
  },
  'BuildStatus',
)
export type BuildStatus = TypeOf<typeof BuildStatusCodec>

export const GetBuildStatusListResponseCodec = record(
  { data: list(BuildStatusCodec) },
  'GetBuildStatusListResponse',
)

const buildFields = {
  id: text,
  /** May be empty. */
  build_name: text,
  game_version_id: text,
  platform_name: text,
  platform_id: number,
  platform_architecture: text,
  /** "stable", "notStable" or "tbd". Prefer the newer `build_status`, which has more values, where it is present. */
  is_stable: text,
  is_active: boolean,
  created_at: text,
  build_status: optional(text),
  build_statuses: optional(list(BuildStatusCodec)),
  /** Bits of `FlagHelper`. Missing means 0. */
  flag: optional(number),
  game_version_name: optional(text),
}

export const BuildCodec = record(buildFields, 'Build')
export type Build = TypeOf<typeof BuildCodec>

export const BuildWithFlagCodec = record({ ...buildFields, flag: number }, 'BuildWithFlag')
export type BuildWithFlag = TypeOf<typeof BuildWithFlagCodec>

const completeFields = {
  ...buildFields,
  engine_name: text,
  engine_version: text,
  exe_size: number,
  updated_at: text,
  total_sessions: number,
  /** The size of the debug symbols in bytes. */
  pdb_size: number,
  flag: number,
  release_notes: text,
  release_status: text,
  /** The ids of the build channels that contain the build. */
  stream_ids: nullable(list(text)),
  /** Default builds cannot be deleted. */
  is_default: boolean,
  branch_name: optional(text),
  hide_sb_tag: optional(boolean),
}

export const BuildCompleteCodec = record(completeFields, 'BuildComplete')
export type BuildComplete = TypeOf<typeof BuildCompleteCodec>

export const GameBuildCodec = record(completeFields, 'GameBuild')

/** The backend's error code for a deleted build. */
export const BUILD_NOT_FOUND = 1000103406

export const GetBuildListResponseCodec = ResponseBodyWithPagination(list(BuildCompleteCodec))
export const GetHeadStreamBuildsResponseCodec = list(BuildCompleteCodec)
export const GetLatestBuildsResponseCodec = list(BuildCompleteCodec)

export const GameInstallationStatusCodec = oneOf(
  'stable',
  'notStable',
  'tbd',
  'unverified',
  'stableWithNote',
  'doNotUse',
)

export const PostBuildParamsCodec = record(
  {
    /** The caller chooses the id. */
    build_id: text,
    game_version_id: text,
    branch_name: optional(text),
    engine_name: optional(text),
    engine_version: optional(text),
    exe_size: optional(number),
    is_stable: optional(text),
    pdb_age: optional(number),
    pdb_guid: optional(text),
    pdb_size: optional(number),
    platform_architecture: optional(text),
    platform_name: optional(text),
    stream_name: optional(text),
  },
  'PostBuildParams',
)
export type PostBuildParams = TypeOf<typeof PostBuildParamsCodec>

export const PostBuildResponseCodec = record(
  {
    branch_id: nullable(text),
    created_at: text,
    engine_id: number,
    exe_size: number,
    game_version_id: text,
    /** The id of the new build. */
    id: text,
    is_active: boolean,
    is_stable: text,
    pdb_age: number,
    pdb_guid: text,
    pdb_size: number,
    platform_id: number,
    stream_ids: list(text),
    updated_at: text,
  },
  'PostBuildResponse',
)
export type PostBuildResponse = TypeOf<typeof PostBuildResponseCodec>

export const PostSampleBuildResponseCodec = record(
  {
    description: text,
    external_game_id: text,
    external_namespace: text,
    game_version_id: text,
    /** The game's id. */
    id: text,
    name: text,
    version_string: text,
  },
  'PostSampleBuildResponse',
)

export const PostBuildMetadataParamsCodec = record(
  {
    build_id: optional(text),
    filename: optional(text),
    footer: optional(text),
    game_version_id: optional(text),
    header: optional(text),
    /** With "build-name", `value` becomes the build's name. */
    key: optional(text),
    type: optional(text),
    value: optional(text),
  },
  'PostBuildMetadataParams',
)
export type PostBuildMetadataParams = TypeOf<typeof PostBuildMetadataParamsCodec>

export const PostBuildMetadataResponseCodec = confidential(
  record(
    {
      build_id: nullable(text),
      created_at: text,
      deleted_at: nullable(text),
      filename: text,
      footer: text,
      game_version_id: nullable(text),
      header: text,
      id: text,
      key: nullable(text),
      path: text,
      type: text,
      updated_at: text,
      url: text,
      value: text,
    },
    'PostBuildMetadataResponse',
  ),
)

export const PlatformCodec = record(
  { created_at: text, deleted_at: nullable(text), architecture: text, name: text, id: number },
  'Platform',
)
export type Platform = TypeOf<typeof PlatformCodec>

export const GetPlatformListResponseCodec = ResponseBodyWithPagination(list(PlatformCodec))

export const BranchCodec = record(
  { created_at: text, updated_at: text, id: number, name: text, game_id: text },
  'Branch',
)
export type Branch = TypeOf<typeof BranchCodec>

export const GetBranchListResponseCodec = ResponseBodyWithPagination(list(BranchCodec))
