import type { BuildOrder } from '../../installation-orchestration/installation-orchestration.ts'
import { manifestOf } from '../card-builds.ts'
import type { CardInstallation, DestinationBuild } from '../card-builds.ts'

/** The order to install the build that the card offers. Null if that build has no files. */
export function orderOf({ gameInfo, channel, track, destination }: CardInstallation): BuildOrder | null {
  const manifest = destination && manifestOf(destination)
  if (!manifest) return null
  const { build, version } = destination
  return { gameInfo, to: { build, version, channel, track, manifest } }
}

/** Stored with a build's progress, so that the build can be described without the backend. */
export const describeForProgress = (
  { build, version }: Pick<DestinationBuild, 'build' | 'version'>,
  gameId: string,
): Record<string, string> => ({
  gameVersionId: version.id,
  gameId,
  gameBuildId: build.id,
  gameBuildName: build.build_name,
  versionString: version.version_string,
  buildDateString: build.created_at,
  releaseNote: build.release_notes ?? '',
})
