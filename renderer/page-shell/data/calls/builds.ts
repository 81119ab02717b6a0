import {
  createBuild,
  createBuildMetadata,
  deleteBuildMetadataById,
  fetchBranchList,
  fetchBuild,
  fetchBuildById,
  fetchLatestStableBuilds,
  postAppendFlagBuild,
  updateBuildLKGByBuildId,
} from '../../../../shared/api/builds/operations.ts'
import type {
  BuildComplete,
  PostBuildMetadataParams,
  PostBuildParams,
} from '../../../../shared/api/builds/records.ts'
import { mapRight } from '../../../../shared/core/result.ts'
import type { APIAsyncParam } from '../../../../shared/request/api-param.ts'
import { editNow, once, retried } from '../../../foundation/backend/backend.ts'
import type { Edited, OfGame, Repairable } from '../../../foundation/backend/backend.ts'
import { inBulk } from './in-bulk.ts'

export const fetchBuildWithRetry = retried(fetchBuild)
export const fetchBranchListWithRetry = retried(fetchBranchList)
export const fetchLatestStableBuildsWithRetry = retried(fetchLatestStableBuilds)
export const postAppendFlagBuildWithRetry = once(postAppendFlagBuild)

/** A build's status and notes, which members enter. */
interface Release {
  status: string
  notes: string
}

export const readRelease = ({ build_status, is_stable, release_notes }: BuildComplete): Release => ({
  status: build_status || is_stable,
  notes: release_notes,
})

export interface ReleaseEdit extends OfGame, Edited<Partial<Release>>, Repairable {
  buildId: string
}

/** Notes can only be saved together with the status. A colleague may have changed that, so it is read again first. */
export const updateBuildsLKGWithRetry = ({ begun, wanted, onRepaired, ...asked }: ReleaseEdit) =>
  editNow({
    showsTheirs: true,
    read: async () =>
      mapRight(await retried(fetchBuildById)(asked), (build) => ({ ...readRelease(build), build })),
    begun,
    wanted,
    kept: { ...asked, record: `release ${asked.buildId}`, onRepaired },
    write: ({ status, build }, { notes }) =>
      once(updateBuildLKGByBuildId)({
        ...asked,
        gameVersionId: build.game_version_id,
        isStable: status,
        isActive: build.is_active,
        ...(notes !== undefined && { releaseNotes: notes }),
      }),
  })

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

/** Returns the head builds of several channels. Channels without one are left out. */
export const fetchHeadChannelBuildBulkWithRetry = ({ channelIds, ...game }: BuildChannelsOfGame) =>
  inBulk(channelIds, async (streamId) =>
    mapRight(await fetchLatestStableBuildsWithRetry({ ...game, streamId }), ([head]) => head ?? null),
  )
