import { anything } from '../../core/codec.ts'
import { bodyParams, operation } from '../operation/operation.ts'
import {
  GameVersionCodec,
  GameVersionDeletionConfigCodec,
  GetChangelistResponseCodec,
  GetGameVersionListResponseCodec,
  PostGameVersionResponseCodec,
} from './records.ts'
import type {
  CreateChangeListParams,
  GameVersionDeletionConfig,
  PostGameVersionParamsData,
} from './records.ts'

const VERSIONS = 'profiling/namespaces/{namespace}/games/{gameId}/versions'
const VERSION = `${VERSIONS}/{gameVersionId}`
const DELETIONS = 'profiling/namespaces/{namespace}/games/{gameId}/versiondeletions'

export interface VersionFilter {
  minBuild?: number
  maxBuild?: number
  search?: string
  /** Whether the versions have test results. */
  test?: boolean
  branchIds?: ReadonlySet<string | number>
  platformIds?: ReadonlySet<string | number>
  /** Bits of `PlatformFlag`. */
  platformFlag?: number
  startTime?: string
  endTime?: string
  /** "created_at" or "version_string" with a direction, such as "created_at:desc". */
  sortBy?: string
}

const joined = (ids: ReadonlySet<string | number> = new Set()) => [...ids].join(',') || undefined

export const fetchGameVersions = operation(`GET ${VERSIONS}`, GetGameVersionListResponseCodec, {
  query: ({
    offset,
    limit,
    additionalParams: filter = {},
  }: {
    offset: number
    limit: number
    additionalParams?: VersionFilter
  }) => ({
    offset,
    limit,
    minBuild: filter.minBuild,
    maxBuild: filter.maxBuild,
    search: filter.search || undefined,
    test: filter.test,
    branchId: joined(filter.branchIds),
    platformId: joined(filter.platformIds),
    platformFlag: filter.platformFlag || undefined,
    startTime: filter.startTime || undefined,
    endTime: filter.endTime || undefined,
    sortBy: filter.sortBy || undefined,
  }),
  headers: 'token only',
})

export const createGameVersion = operation(`POST ${VERSIONS}`, PostGameVersionResponseCodec, {
  body: ({ gameVersionData }: { gameVersionData: PostGameVersionParamsData }) => gameVersionData,
})

export const fetchGameVersion = operation(`GET ${VERSION}`, GameVersionCodec)

export interface NewNames {
  gameVersionData: { selected_profile_name: string; version_string: string }
}

const namesWithGame = ({ gameVersionData }: NewNames, { gameId }: { gameId: string | number }) => ({
  game_id: gameId,
  selected_profile_name: gameVersionData.selected_profile_name,
  version_string: gameVersionData.version_string,
})

export const updateGameVersion = operation(`PUT ${VERSION}`, anything, { body: namesWithGame })
export const renameGameVersion = operation(`PATCH ${VERSION}`, anything, { body: namesWithGame })
export const deleteGameVersion = operation(`DELETE ${VERSION}`, anything)

export const bulkDeleteGameVersion = operation(`POST ${DELETIONS}`, anything, {
  body: ({ bulkDeleteData }: { bulkDeleteData: { game_version_ids: string[] } }) => bulkDeleteData,
})

export const fetchAutoDeleteConfig = operation(`GET ${DELETIONS}/config`, GameVersionDeletionConfigCodec)

export const createAutoDeleteConfig = operation(`POST ${DELETIONS}/config`, anything, {
  body: bodyParams<GameVersionDeletionConfig>,
})

export const fetchChangelists = operation(`GET ${VERSION}/changelists`, GetChangelistResponseCodec, {
  headers: 'token only',
})

export const createChangelist = operation(`POST ${VERSION}/changelists`, GetChangelistResponseCodec, {
  body: ({ changeList }: { changeList: CreateChangeListParams }) => changeList,
})
