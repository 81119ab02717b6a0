import {
  fetchBuild,
  fetchBuildById,
  fetchBuildList,
  updateBuildReleaseStatus,
} from '../../../../shared/api/builds/operations.ts'
import { fetchState, mutation, once, retried } from '../../../foundation/backend/backend.ts'
import { screenErrors } from './screen-errors.ts'

export const useBuild = fetchState(retried(fetchBuild), screenErrors)
export const useBuildById = fetchState(retried(fetchBuildById), screenErrors)
export const useBuildList = fetchState(retried(fetchBuildList), screenErrors)
export const useUpdateBuildReleaseStatus = mutation(once(updateBuildReleaseStatus), screenErrors)
