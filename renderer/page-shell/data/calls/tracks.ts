import { fetchTrackBuilds, fetchTrackById, fetchTrackList } from '../../../../shared/api/tracks/operations.ts'
import type { Track } from '../../../../shared/api/tracks/records.ts'
import { isLeft, isRight, right } from '../../../../shared/core/result.ts'
import { retried } from '../../../foundation/backend/backend.ts'
import type { Caller } from '../../../foundation/backend/backend.ts'
import { fetchBuildWithRetry } from './builds.ts'
import { askEach, findRecords, inBulk, nullAt } from './in-bulk.ts'

export const fetchTrackListWithRetry = retried(fetchTrackList)
export const fetchTrackByIdWithRetry = retried(fetchTrackById)

interface OfNamespace extends Caller {
  namespace: string
}
interface OfGame extends OfNamespace {
  gameId: string
}
export interface OfTrack extends OfGame {
  trackId: string
  offset?: number
  limit?: number
}
interface TrackOfGame {
  gameId: string
  trackId: string
}

export const fetchTrackByIdAndGameIdBulksWithRetry = ({
  data,
  ...namespace
}: OfNamespace & { data: readonly TrackOfGame[] }) =>
  inBulk(data, async ({ gameId, trackId }) =>
    nullAt(await fetchTrackByIdWithRetry({ ...namespace, gameId, trackId }), 404, 409),
  )

export const fetchTrackByIdBulksWithRetry = ({
  gameId,
  trackIds,
  ...namespace
}: OfGame & { trackIds: readonly string[] }) =>
  fetchTrackByIdAndGameIdBulksWithRetry({
    ...namespace,
    data: trackIds.map((trackId) => ({ gameId, trackId })),
  })

/** The head builds of the tracks. Some of them are better than none, so only a complete failure is one. */
export async function fetchTrackBuildByIdBulkWithRetry({
  tracks,
  ...game
}: OfGame & { tracks: readonly Pick<Track, 'builds'>[] }) {
  const heads = tracks.flatMap(({ builds }) => builds?.[0]?.build_id ?? [])
  const replies = await askEach(heads, (gameBuildId) => fetchBuildWithRetry({ ...game, gameBuildId }))
  const builds = findRecords(replies)
  return builds.length === 0 ? (replies.find(isLeft) ?? right(builds)) : right(builds)
}

/** The builds that the track has delivered, the current one first. Those that are gone for good are left out. */
export async function fetchTrackHistory({ trackId, offset, limit, ...game }: OfTrack) {
  const page = await retried(fetchTrackBuilds)({ ...game, trackId, offset, limit })
  if (isLeft(page)) return page
  const heads = page.right.data
  const builds = await askEach(heads, ({ build_id }) =>
    fetchBuildWithRetry({ ...game, gameBuildId: build_id }),
  )
  const data = heads.flatMap((head, at) => {
    const build = builds[at]
    return build && isRight(build) ? [{ ...build.right, ...head }] : []
  })
  return (data.length === 0 && builds.find(isLeft)) || right({ ...page.right, data })
}
