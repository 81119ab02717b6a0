import {
  fetchBuild,
  fetchBuildById,
  fetchBuildList,
  updateBuildReleaseStatus,
} from '../../../../shared/api/builds/operations.ts'
import type { BuildComplete } from '../../../../shared/api/builds/records.ts'
import { editNow, fetchState, mutation, once, retried } from '../../../foundation/backend/backend.ts'
import type { Edited, OfGame } from '../../../foundation/backend/backend.ts'
import { screenErrors } from './screen-errors.ts'

export const useBuild = fetchState(retried(fetchBuild), screenErrors)
export const useBuildById = fetchState(retried(fetchBuildById), screenErrors)
export const useBuildList = fetchState(retried(fetchBuildList), screenErrors)

interface ReleaseStatusEdit extends OfGame, Edited<Pick<BuildComplete, 'release_status'>> {
  gameVersionId: string
  buildId: string
}

export const useUpdateBuildReleaseStatus = mutation(
  ({ begun, wanted, ...build }: ReleaseStatusEdit) =>
    editNow({
      read: () => once(fetchBuildById)(build),
      begun,
      wanted,
      write: ({ release_status: releaseStatus }) =>
        once(updateBuildReleaseStatus)({ ...build, releaseStatus }),
    }),
  screenErrors,
)
