import {
  deleteThirdPartyGameConfig,
  fetchGameById,
  fetchGamesList,
  updateGame,
  updateThirdPartyGameConfig,
} from '../../../../shared/api/games/operations.ts'
import { fetchState, mutation, once, retried } from '../../../foundation/backend/backend.ts'
import { freshErrors, screenErrors } from './screen-errors.ts'

export const useGame = fetchState(retried(fetchGameById), screenErrors)
export const useGameList = fetchState(retried(fetchGamesList), freshErrors)
export const useUpdateGame = mutation(once(updateGame), screenErrors)

// The game's project in the issue tracker, as the feedback service knows it
export const useUpdateThirdPartyGameConfig = mutation(once(updateThirdPartyGameConfig), screenErrors)
export const useDeleteThirdPartyGameConfig = mutation(once(deleteThirdPartyGameConfig), screenErrors)
