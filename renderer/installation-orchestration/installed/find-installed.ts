import type { Build } from '../../../shared/api/builds/records.ts'
import type { BuildBinding, InstalledMirrors } from './mirrors.ts'

/**
 * The installed build, or the one on its way, that another usage could share. A build that is being removed still has its
 * binding, but nobody's reference.
 */
export function findInstalledBuild(
  { controlBindingTracker, controlReferenceTracker }: InstalledMirrors,
  { id, game_version_id: versionId }: Pick<Build, 'id' | 'game_version_id'>,
): BuildBinding | null {
  const used = new Set([...(controlReferenceTracker.data?.values() ?? [])].map(({ controlId }) => controlId))
  for (const binding of controlBindingTracker.data?.values() ?? []) {
    const { buildId, gameVersionId } = binding.criteria
    if (buildId === id && gameVersionId === versionId && used.has(binding.controlId)) return binding
  }
  return null
}
