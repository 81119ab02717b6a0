/*
 * Lets screens read, rename and delete the versions of a game. Reads are retried, and the last
 * error stays visible in all four hooks.
 */
import { fetchGameVersion, fetchGameVersions } from '../../../../shared/api/versions/operations.ts'
import { fetchState, mutation, retried } from '../../../foundation/backend/backend.ts'
import { deleteSeenVersion, renameVersion } from '../calls/versions.ts'
import { screenErrors } from './screen-errors.ts'

export const useGameVersion = fetchState(retried(fetchGameVersion), screenErrors)
export const useGameVersionList = fetchState(retried(fetchGameVersions), {
  ...screenErrors,
  overlaps: true,
  // A list with at least one version counts as enough, an empty one doesn't.
  isEnough: ({ data }) => data.length > 0,
})
export const useRenameGameVersion = mutation(renameVersion, screenErrors)
export const useDeleteGameVersion = mutation(deleteSeenVersion, screenErrors)
