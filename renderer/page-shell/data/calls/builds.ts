import {
  createBuild,
  createBuildMetadata,
  deleteBuildMetadataById,
  fetchBranchList,
  fetchBuild,
  fetchLatestStableBuilds,
  postAppendFlagBuild,
  updateBuildLKGByBuildId,
} from '../../../../shared/api/builds/operations.ts'
import type { PostBuildMetadataParams, PostBuildParams } from '../../../../shared/api/builds/records.ts'
import { mapRight } from '../../../../shared/core/result.ts'
import type { APIAsyncParam } from '../../../../shared/request/api-param.ts'
import { once, retried } from '../../../foundation/backend/backend.ts'
import type { OfGame } from '../../../foundation/backend/backend.ts'
import { inBulk } from './in-bulk.ts'

export const fetchBuildWithRetry = retried(fetchBuild)
export const fetchBranchListWithRetry = retried(fetchBranchList)
export const fetchLatestStableBuildsWithRetry = retried(fetchLatestStableBuilds)
export const updateBuildsLKGWithRetry = once(updateBuildLKGByBuildId)
export const postAppendFlagBuildWithRetry = once(postAppendFlagBuild)

export const postBuildWithRetry = (
  apiAsyncParam: APIAsyncParam,
  namespace: string,
  gameId: string,
  gameVersionId: string,
  buildData: PostBuildParams,
) => once(createBuild)({ apiAsyncParam, namespace, gameId, gameVersionId, buildData })

export const postBuildMetadataWithRetry = (
  apiAsyncParam: APIAsyncParam,
  namespace: string,
  gameId: string,
  gameVersionId: string,
  buildId: string,
  body: PostBuildMetadataParams,
) => once(createBuildMetadata)({ apiAsyncParam, namespace, gameId, gameVersionId, buildId, body })

export const deleteBuildMetadataByIdWithRetry = (
  apiAsyncParam: APIAsyncParam,
  namespace: string,
  gameId: string,
  gameVersionId: string,
  buildId: string,
  id: string,
) => once(deleteBuildMetadataById)({ apiAsyncParam, namespace, gameId, gameVersionId, buildId, id })

interface BuildChannelsOfGame extends OfGame {
  channelIds: readonly string[]
}

/** Channels without a head build are left out. */
export const fetchHeadChannelBuildBulkWithRetry = ({ channelIds, ...game }: BuildChannelsOfGame) =>
  inBulk(channelIds, async (streamId) =>
    mapRight(await fetchLatestStableBuildsWithRetry({ ...game, streamId }), ([head]) => head ?? null),
  )
