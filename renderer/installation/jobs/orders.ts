import type { BuildOrder } from '../../installation-orchestration/installation-orchestration.ts'
import { manifestOf } from '../card-builds.ts'
import type { CardInstallation, DestinationBuild } from '../card-builds.ts'

/** The build that the card offers. Null when it cannot be had. */
export function orderOf({ gameInfo, channel, track, destination }: CardInstallation): BuildOrder | null {
  const manifest = destination && manifestOf(destination)
  if (!manifest) return null
  const { build, version } = destination
  return { gameInfo, to: { build, version, channel, track, manifest } }
}

/** Kept with the progress of a build, for whoever shows that later without the backend. */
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
