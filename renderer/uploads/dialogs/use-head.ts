import { isSmartBuild } from '../../../shared/api/builds/flags.ts'
import type { Track } from '../../../shared/api/tracks/records.ts'
import { isLeft, rightOrNull } from '../../../shared/core/result.ts'
import { useMember } from '../../foundation/state/state.ts'
import { fetchBuildRecord, useBuildRecord } from '../../installation/installation.ts'
import type { DestinationBuild } from '../../installation/installation.ts'
import { fetchTrackByIdWithRetry } from '../../page-shell/data/calls/tracks.ts'
import type { OfTrack } from '../../page-shell/data/calls/tracks.ts'

function describeHead({
  build,
  buildInfoBasicStatusPair: plain,
  smartBuildManifest: smart,
}: DestinationBuild) {
  const status = plain?.status.status ?? smart?.status_string
  const isComing = status === 'UPLOADING' || status === 'BUILD_UPLOADING'
  const isThere = status === 'AVAILABLE' || status === 'BUILD_READY'
  return {
    build,
    isSmart: isSmartBuild(build),
    /** Somebody is uploading its files. */
    isComing,
    buildToFill: isComing || isThere ? undefined : build,
  }
}
export type TrackHead = ReturnType<typeof describeHead>

/**
 * The build that the track delivers now. Null for a track without a build, or if the backend cannot tell. Undefined
 * while the request is still running.
 */
export function useHead(gameId: string, track: Track | null): TrackHead | null | undefined {
  const { namespace } = useMember()
  const buildId = track?.builds[0]?.build_id ?? ''
  const { data, isLoading } = useBuildRecord({ namespace, gameId, buildId, enabled: buildId !== '' })
  if (isLoading) return undefined
  return data ? describeHead(data) : null
}

/** Reads the track and its head without the cache. Null if the track is gone or the backend cannot tell. */
export async function fetchTrackWithHead({ trackId, ...game }: OfTrack) {
  const track = await fetchTrackByIdWithRetry({ ...game, trackId })
  if (isLeft(track)) return null
  const buildId = track.right.builds[0]?.build_id
  const record = buildId ? rightOrNull(await fetchBuildRecord({ ...game, buildId })) : null
  return { track: track.right, head: record && describeHead(record) }
}
