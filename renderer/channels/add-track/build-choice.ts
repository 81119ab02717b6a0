/** The builds with which a new track may begin. */
import type { GameVersion } from '../../../shared/api/versions/records.ts'
import type { useVersionList } from '../../installation-orchestration/records/records.ts'

export interface BuildOption {
  value: string
  label: string
  /** Nothing of it can be installed, at least not yet. */
  isEmptyBuild: boolean
}

export interface VersionOption {
  value: string
  label: string
  builds: BuildOption[]
}

/** The status of a smart build whose files are all there. */
const BUILD_UPLOADED = 1

type VersionList = Pick<ReturnType<typeof useVersionList>, 'data' | 'buildStatus'>

/** Every version, each with its builds for the platform. */
export function offerVersions({ data, buildStatus }: VersionList, platformId: number): VersionOption[] {
  const isThere = (id: string) =>
    buildStatus?.buildInfoStatusMap.get(id) === 'AVAILABLE' ||
    buildStatus?.smartBuildStatusMap.get(id) === BUILD_UPLOADED
  const buildsOf = ({ builds }: GameVersion) =>
    (builds ?? [])
      .filter(({ platform_id }) => platform_id === platformId)
      .map(({ id, build_name }) => ({ value: id, label: build_name || id, isEmptyBuild: !isThere(id) }))
  return (data?.data ?? []).map((version) => ({
    value: version.id,
    label: version.version_string,
    builds: buildsOf(version),
  }))
}
