import {
  deleteGameVersion,
  fetchGameVersion,
  fetchGameVersions,
  renameGameVersion,
} from '../../../../shared/api/versions/operations.ts'
import { fetchState, mutation, once, retried } from '../../../foundation/backend/backend.ts'
import { screenErrors } from './screen-errors.ts'

export const useGameVersion = fetchState(retried(fetchGameVersion), screenErrors)
export const useGameVersionList = fetchState(retried(fetchGameVersions), {
  ...screenErrors,
  overlaps: true,
  isEnough: ({ data }) => data.length > 0,
})
export const useRenameGameVersion = mutation(once(renameGameVersion), screenErrors)
export const useDeleteGameVersion = mutation(once(deleteGameVersion), screenErrors)
