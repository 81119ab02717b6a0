import type { BuildOrder } from '../../installation-orchestration/installation-orchestration.ts'
import { manifestOf } from '../card-builds.ts'
import type { CardInstallation } from '../card-builds.ts'

/** The order to install the build that the card offers. Null if that build has no files. */
export function orderOf({ gameInfo, channel, track, destination }: CardInstallation): BuildOrder | null {
  const manifest = destination && manifestOf(destination)
  if (!manifest) return null
  const { build, version } = destination
  return { gameInfo, to: { build, version, channel, track, manifest } }
}
