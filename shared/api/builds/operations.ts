/*
 * Defines the requests for builds, their metadata, statuses and flags, and for platforms and
 * branches. Each operation joins a method and path template with the codec for the reply, and an
 * options object says how the caller's argument becomes a query or body. Names in braces are
 * filled from argument properties of the same name, so path ids and payload travel in one
 * argument. `fetchBuild` is the exception that picks between two requests.
 */
import { anything } from '../../core/codec.ts'
import { describedBy, operation, rest } from '../operation/operation.ts'
import type { ListRange } from '../operation/operation.ts'
import {
  BuildCompleteCodec,
  BuildStatusCodec,
  GameBuildCodec,
  GetBranchListResponseCodec,
  GetBuildListResponseCodec,
  GetBuildStatusListResponseCodec,
  GetHeadStreamBuildsResponseCodec,
  GetPlatformListResponseCodec,
  PlatformCodec,
  PostBuildMetadataResponseCodec,
  PostBuildResponseCodec,
  PostSampleBuildResponseCodec,
} from './records.ts'
import type { BuildStatus, PostBuildMetadataParams, PostBuildParams } from './records.ts'

/**
 * The templates build on one another, so renaming a placeholder here changes the argument that
 * callers must pass to every operation using it.
 */
const NAMESPACE = 'profiling/namespaces/{namespace}'
const GAME = `${NAMESPACE}/games/{gameId}`
const VERSION = `${GAME}/versions/{gameVersionId}`
const BUILD = `${VERSION}/builds/{buildId}`
const STATUSES = `${GAME}/build-statuses`

/**
 * Differs from `fetchBuildOfGame` only in the version segment. An empty version id would leave a
 * gap in this path, hence the choice made in `fetchBuild`.
 */
const fetchBuildOfVersion = operation(`GET ${VERSION}/builds/{gameBuildId}`, BuildCompleteCodec, {
  headers: 'token only',
})
const fetchBuildOfGame = operation(`GET ${GAME}/builds/{gameBuildId}`, BuildCompleteCodec, {
  headers: 'token only',
})

/** `gameVersionId` may be missing or empty. The build is then looked up in the whole game. */
export const fetchBuild = describedBy(
  fetchBuildOfVersion,
  ({
    gameVersionId,
    ...argument
  }: Parameters<typeof fetchBuildOfGame>[0] & { gameVersionId?: string | undefined }) =>
    gameVersionId ? fetchBuildOfVersion({ ...argument, gameVersionId }) : fetchBuildOfGame(argument),
)

export const fetchBuildById = operation(`GET ${GAME}/builds/{buildId}`, GameBuildCodec)

/**
 * The range sits in its own `queryParams` property, which keeps the path ids out of the query
 * string.
 */
export const fetchBuildList = operation(`GET ${VERSION}/builds`, GetBuildListResponseCodec, {
  query: ({ queryParams }: { queryParams: ListRange }) => queryParams,
})

export interface BuildFilter extends ListRange {
  buildName?: string
  startTime?: string
  endTime?: string
}

export const fetchBuildListWithoutVersionId = operation(`GET ${GAME}/builds`, GetBuildListResponseCodec, {
  query: ({ queryParams }: { queryParams: BuildFilter }) => queryParams,
  nullsInQuery: 'dropped',
})

/**
 * With `streamId`, the id of a build channel, the first build returned is that channel's head. An empty list means
 * that the channel has no head.
 */
export const fetchLatestStableBuilds = operation(
  `GET ${GAME}/builds/latest-stable`,
  GetHeadStreamBuildsResponseCodec,
  {
    // An empty `streamId` counts as missing, so the query never carries a blank filter and the
    // request covers the game.
    query: ({ streamId }: { streamId?: string }) => (streamId ? { streamId } : {}),
    headers: 'token only',
  },
)

/**
 * The caller's signal does not affect this request. The tests state this as `ignoresCallerSignal`.
 */
export const createBuild = operation(`POST ${VERSION}/builds`, PostBuildResponseCodec, {
  body: ({ buildData }: { buildData: PostBuildParams }) => buildData,
  signal: 'none',
})

/** Creates a sample game with a version and a build. */
export const createSampleBuild = operation(`POST ${NAMESPACE}/games/sample`, PostSampleBuildResponseCodec, {
  body: () => ({}),
})

export const createBuildMetadata = operation(`POST ${BUILD}/metadata`, PostBuildMetadataResponseCodec, {
  body: ({ body }: { body: PostBuildMetadataParams }) => body,
  signal: 'own',
})

/**
 * `id` is the metadata entry, while `buildId` and `gameVersionId` are still needed for the path.
 */
export const deleteBuildMetadataById = operation(`DELETE ${BUILD}/metadata/{id}`, anything, {
  signal: 'none',
})

/**
 * Sends the same PUT as `updateBuildLKGByBuildId` but with `release_status` as the sole field.
 */
export const updateBuildReleaseStatus = operation(`PUT ${BUILD}`, anything, {
  body: ({ releaseStatus }: { releaseStatus: string }) => ({ release_status: releaseStatus }),
})

/**
 * `isStable` can feed two body fields, and `isActive` is sent as a word rather than a boolean.
 */
export interface ReleaseFields {
  /** The chosen release status, such as "stable" or "doNotUse". */
  isStable: string
  isActive: boolean
  releaseNotes?: string
}

/** The older `is_stable` field accepts only these three statuses. */
const oldStatuses = ['stable', 'notStable', 'tbd']

/** Saves the release status and the release notes of a build. */
export const updateBuildLKGByBuildId = operation(`PUT ${BUILD}`, anything, {
  // Spreading false adds nothing, so "unverified" yields only `build_status`, whereas "notStable"
  // yields `is_stable` and `build_status` alike. Empty release notes are sent as an empty string,
  // not treated as missing.
  body: ({ isStable, isActive, releaseNotes }: ReleaseFields) => ({
    ...(oldStatuses.includes(isStable) && { is_stable: isStable }),
    build_status: isStable,
    is_active: isActive ? 'active' : 'inactive',
    release_notes: releaseNotes,
  }),
})

/** Sets one bit of the build's `flag`. See `FlagHelper`. */
export const postAppendFlagBuild = operation(
  `POST ${GAME}/versions/{versionId}/builds/{buildId}/flags/{flag}`,
  anything,
)

/** Replaces all statuses of the build. `cliOptions` holds the `cli_option` of each new one. */
export const updateBuildStatusBuild = operation(`PUT ${GAME}/builds/{buildId}/status`, anything, {
  // The body is the bare array, such as ["stable"], with no wrapping object.
  body: ({ cliOptions }: { cliOptions: string[] }) => cliOptions,
})

/**
 * The path is spelled out because it takes `versionId`, while `BUILD` would ask for
 * `gameVersionId`.
 */
export const deleteGameBuild = operation(`DELETE ${GAME}/versions/{versionId}/builds/{buildId}`, anything)

export const fetchPlatformList = operation(`GET ${NAMESPACE}/platforms`, GetPlatformListResponseCodec, {
  query: rest<ListRange>(),
})

export const fetchPlatform = operation(`GET ${NAMESPACE}/platforms/{platformId}`, PlatformCodec)

/**
 * Here `limit` and `offset` stand beside the path ids in the argument, not inside `queryParams`.
 */
export const fetchBuildStatusList = operation(`GET ${STATUSES}`, GetBuildStatusListResponseCodec, {
  query: rest<ListRange>(),
  nullsInQuery: 'dropped',
})

/**
 * The id is excluded because it belongs in the path when editing. The other fields are optional,
 * so an edit can name just those that change.
 */
export type BuildStatusFields = Partial<Omit<BuildStatus, 'id'>>

export const createBuildStatus = operation(`POST ${STATUSES}`, BuildStatusCodec, {
  body: ({ buildStatus }: { buildStatus: BuildStatusFields }) => buildStatus,
})

export const editBuildStatus = operation(`PATCH ${STATUSES}/{buildStatusId}`, anything, {
  body: ({ buildStatus }: { buildStatus: BuildStatusFields }) => buildStatus,
})

export const deleteBuildStatus = operation(`DELETE ${STATUSES}/{buildStatusId}`, anything)

/**
 * `body` is untyped, so the compiler does not check its shape. The tests send an object whose
 * `data` lists the statuses, and the reply has that form too.
 */
export const importBuildStatus = operation(`POST ${STATUSES}/import`, GetBuildStatusListResponseCodec, {
  body: ({ body }: { body: unknown }) => body,
})

export const fetchBranchList = operation(`GET ${GAME}/branches`, GetBranchListResponseCodec, {
  // Naming both fields keeps the path ids out of the query and fixes its order: `limit` comes
  // first whatever order the caller uses.
  query: ({ limit, offset }: { limit: number; offset: number }) => ({ limit, offset }),
  headers: 'token only',
})
