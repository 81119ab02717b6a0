/**
 * Changes the build that a channel or a track offers. Members will then update from the old build to the new one, so
 * the backend is first asked to calculate the differences.
 */
import { updateChannel, updateChannelAsAdmin } from '../../../../shared/api/build-channels/operations.ts'
import type { ChannelInput } from '../../../../shared/api/build-channels/records.ts'
import { postRequestDispatchDiffCaching } from '../../../../shared/api/build-info/operations.ts'
import type { DiffingCachingRequestBulk } from '../../../../shared/api/build-info/records.ts'
import { fetchNamespaceConfigHack } from '../../../../shared/api/config/operations.ts'
import { addTrackBuild } from '../../../../shared/api/tracks/operations.ts'
import { isLeft, right } from '../../../../shared/core/result.ts'
import { once, retried } from '../../../foundation/backend/backend.ts'
import type { Caller, OfGame } from '../../../foundation/backend/backend.ts'
import { byRole } from './by-role.ts'
import { nullAt } from './in-bulk.ts'
import type { Reply } from './in-bulk.ts'

export const postRequestDispatchDiffCachingWithRetry = ({
  buildIdRequestBulk,
  ...namespace
}: Caller & { namespace: string; buildIdRequestBulk: DiffingCachingRequestBulk }) =>
  once(postRequestDispatchDiffCaching)({ ...namespace, buildIdRequest: buildIdRequestBulk })

interface HeadChange extends OfGame {
  oldNimbrelBuildId?: string | null
  newNimbrelBuildId: string
}

async function requestDifferences({
  apiAsyncParam,
  namespace,
  gameId,
  oldNimbrelBuildId,
  newNimbrelBuildId,
}: HeadChange): Promise<Reply<unknown>> {
  const config = await retried(fetchNamespaceConfigHack)({ apiAsyncParam, namespace })
  // If the configuration can't be read, assume that the namespace doesn't calculate differences.
  if (isLeft(config)) return config.left.load.sign === 'MissingSessionError' ? config : right(null)
  const isChange = oldNimbrelBuildId && newNimbrelBuildId && oldNimbrelBuildId !== newNimbrelBuildId
  if (!config.right.diffcache || !isChange) return right(null)
  const request = {
    appId: gameId,
    sourceVersion: oldNimbrelBuildId,
    destinationVersion: newNimbrelBuildId,
    priority: true,
  }
  const asked = await postRequestDispatchDiffCachingWithRetry({
    apiAsyncParam,
    namespace,
    buildIdRequestBulk: { diffCacheRequests: [request] },
  })
  // 409 means that the differences are already being calculated.
  return nullAt(asked, 409)
}

const changeChannel = byRole(once(updateChannelAsAdmin), once(updateChannel))

export async function updateChannelAndPostDiffRequestWithRetry(
  change: HeadChange & { channelId: string; channelInput: ChannelInput },
) {
  const asked = await requestDifferences(change)
  return isLeft(asked) ? asked : changeChannel(change)
}

export async function updateTrackHeadBuildAndPostDiffRequestWithRetry(
  change: HeadChange & { trackId: string },
) {
  const asked = await requestDifferences(change)
  if (isLeft(asked)) return asked
  const { apiAsyncParam, namespace, gameId, trackId, newNimbrelBuildId } = change
  return retried(addTrackBuild)({
    apiAsyncParam,
    namespace,
    gameId,
    trackId,
    build_id: newNimbrelBuildId,
  })
}
