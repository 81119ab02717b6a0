import { isSmartBuild } from '../../../shared/api/builds/flags.ts'
import type { Track } from '../../../shared/api/tracks/records.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useBuildRecord } from '../../installation/installation.ts'
import type { DestinationBuild } from '../../installation/installation.ts'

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
