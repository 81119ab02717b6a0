/*
 * Describes the requests for metadata of versions, builds and play sessions, and passes on
 * `deleteGameBuild` from the build operations. The paths are put together from shared pieces, and
 * the call's arguments fill the placeholders. Lists take a filter as their query, while single
 * entries are addressed by key or id in the path.
 */
import { anything, list } from '../../core/codec.ts'
import { operation, rest } from '../operation/operation.ts'
import {
  BuildMetadataByIdCodec,
  BuildMetadataCodec,
  BuildMetadataWithURLCodec,
  SessionMetadataResponseCodec,
  SessionMetadataWithURLCodec,
  VersionMetadataCodec,
} from './records.ts'
import type { MetadataType } from './records.ts'

export { deleteGameBuild } from '../builds/operations.ts'

const GAME = 'games/{gameId}'
const VERSION = `profiling/namespaces/{namespace}/${GAME}/versions/{versionId}`
const BUILD_METADATA = `${VERSION}/builds/{buildId}/metadata`
/**
 * Starts at `games/` because the two session requests differ in what comes before: the list is
 * under `profiling/v2`, the request by key under `profiling`.
 */
const SESSION = `${GAME}/versions/{gameVersionId}/sessions/{sessionId}`

export interface MetadataFilter {
  type?: MetadataType
  fileName?: string
}
/**
 * Renames `fileName` to the backend's `filename`: `{ fileName: 'a b' }` becomes `?filename=a+b`,
 * and the undefined `type` is left out. Naming the fields also keeps the path arguments out of the
 * query.
 */
const filter = ({ type, fileName }: MetadataFilter) => ({ type, filename: fileName })

export const fetchGameVersionMetadataList = operation(`GET ${VERSION}/metadata`, list(VersionMetadataCodec), {
  query: filter,
})

/** When a build has several attachments, the last one in the list is the current one. */
export const fetchGameBuildMetadataList = operation(`GET ${BUILD_METADATA}`, list(BuildMetadataCodec), {
  query: filter,
})

/**
 * The reply must have a `key`, whereas `fetchGameBuildMetadataById` allows null, since an
 * attachment may have none.
 */
export const fetchGameBuildMetadataByKey = operation(
  `GET ${BUILD_METADATA}/key/{key}`,
  BuildMetadataWithURLCodec,
)

export const renameGameBuildMetadataByKey = operation(`PATCH ${BUILD_METADATA}/key/{key}`, anything, {
  body: ({ value }: { value: string }) => ({ value }),
})

export const createMetadata = operation(`POST ${BUILD_METADATA}`, anything, {
  // The second parameter gives access to the path arguments, so the caller passes `buildId` once
  // and it ends up in both the path and the body.
  body: ({ key, value }: { key: string; value: string }, { buildId }) => ({ build_id: buildId, key, value }),
})

/**
 * The path goes through the version, so no `buildId` is needed, but the reply must still name a
 * build.
 */
export const fetchGameBuildMetadataById = operation(
  `GET ${VERSION}/metadata/{metadataId}`,
  BuildMetadataByIdCodec,
)

export interface SessionMetadataFilter {
  limit?: number
  offset?: number
  type?: MetadataType
  key?: string
}

/**
 * What isn't used in the path goes into the query under its own name: `limit: 5` becomes
 * `?limit=5`.
 */
export const fetchSessionMetadataV2List = operation(
  `GET profiling/v2/namespaces/{namespace}/${SESSION}/metadata`,
  SessionMetadataResponseCodec,
  { query: rest<SessionMetadataFilter>() },
)

export const fetchSessionMetadataByKey = operation(
  `GET profiling/namespaces/{namespace}/${SESSION}/metadata/key/{key}`,
  SessionMetadataWithURLCodec,
)
