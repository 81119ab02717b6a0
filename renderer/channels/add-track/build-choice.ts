/** The versions and builds that are offered for a new track. */
import { offerBuilds } from '../../installation/installation.ts'
import type { BuildOption } from '../../installation/installation.ts'
import type { useVersionList } from '../../installation-orchestration/cache/cache.ts'

export interface TrackVersionOption {
  value: string
  label: string
  builds: BuildOption[]
}

type VersionList = Pick<ReturnType<typeof useVersionList>, 'data' | 'buildStatus'>

/** Returns every version, each with its builds for the platform. */
export const offerVersions = ({ data, buildStatus }: VersionList, platformId: number): TrackVersionOption[] =>
  (data?.data ?? []).map(({ id, version_string, builds }) => ({
    value: id,
    label: version_string,
    builds: buildStatus
      ? offerBuilds(
          (builds ?? []).filter(({ platform_id }) => platform_id === platformId),
          buildStatus,
        )
      : [],
  }))
