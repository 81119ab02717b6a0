import { fetchGamesList } from '../../../shared/api/games/operations.ts'
import { endlessList, retried } from '../../foundation/backend/backend.ts'

/** The games of a namespace, loaded in pages of twenty. */
export const useGameListSystem = endlessList('gameList', retried(fetchGamesList), ({ id }) => id)
