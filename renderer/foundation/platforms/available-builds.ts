/*
 * Sorts builds into nested maps for display and looks up the changelists of versions. A build has
 * to pass a status check and a platform check before it is grouped; builds that fail either are
 * dropped silently. Statuses come in separate maps keyed by build id, so the build records
 * themselves carry none.
 */
import { BuildInfoStatusEnum } from '../../../shared/api/build-info/records.ts'
import { GamePlatformNamesCodec } from '../../../shared/api/builds/build-target.ts'
import type { GamePlatformName } from '../../../shared/api/builds/build-target.ts'
import { SmartBuildManifestStatus } from '../../../shared/api/smart-builds/records.ts'
import { VersionSubAttrChangeListCodec } from '../../../shared/api/versions/records.ts'
import type { Changelist } from '../../../shared/api/versions/records.ts'
import { memoize } from '../../../shared/core/cache.ts'

interface ListedBuild {
  id: string
  platform_name: string
  game_version_id: string
}

/**
 * Repeats the version id that is also the key of the inner map, so an entry can be used without
 * its key.
 */
interface VersionBuilds<Build> {
  versionId: string
  builds: Build[]
}

/** Grouped by platform, then by version id. */
export type AvailableBuilds<Build> = Map<GamePlatformName, Map<string, VersionBuilds<Build>>>

/** Lists show Windows server builds under Windows. */
const transformPlatformName = (platform: string): string =>
  platform === 'windows-server' ? 'windows' : platform

/** Groups the builds that can be installed: uploaded plain builds and ready smart builds. */
export function makeAvailableBuilds<Build extends ListedBuild>(
  builds: readonly Build[],
  buildInfoStatuses: ReadonlyMap<string, string>,
  smartBuildStatuses: ReadonlyMap<string, number>,
): AvailableBuilds<Build> {
  const available: AvailableBuilds<Build> = new Map()
  for (const build of builds) {
    // Renaming comes before the codec check and the grouping, so a "windows-server" build and a
    // "windows" build of one version end up in the same list.
    const platform = transformPlatformName(build.platform_name)
    // One matching status is enough. A build whose id is in neither map is not available.
    const isAvailable =
      buildInfoStatuses.get(build.id) === BuildInfoStatusEnum.AVAILABLE ||
      smartBuildStatuses.get(build.id) === SmartBuildManifestStatus.Ready
    if (!isAvailable || !GamePlatformNamesCodec.is(platform)) continue

    const versionId = build.game_version_id
    // Missing groups are created on first use. For two builds of version "v1" on "linux", the
    // first creates both levels and the second is pushed to the same array, so builds keep their
    // input order.
    const versions = available.get(platform) ?? new Map<string, VersionBuilds<Build>>()
    const version = versions.get(versionId) ?? { versionId, builds: [] }
    version.builds.push(build)
    // `Map.set` returns the map itself, so this stores the version in its platform's map and that
    // map in the result.
    available.set(platform, versions.set(versionId, version))
  }
  return available
}

/** Changelists by version id, cached for each list. Versions without a valid changelist are missing. */
export const makeChangeListMap = memoize(
  (versions: readonly { id: string }[]): ReadonlyMap<string, Changelist> =>
    new Map(
      versions.flatMap((version) =>
        VersionSubAttrChangeListCodec.is(version) ? [[version.id, version.changelist]] : [],
      ),
    ),
)
