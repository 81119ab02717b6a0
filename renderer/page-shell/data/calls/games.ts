import { fetchGameById, fetchGamesList } from '../../../../shared/api/games/operations.ts'
import { retried } from '../../../foundation/backend/backend.ts'

export const fetchGameByIdWithRetry = retried(fetchGameById)
export const fetchGameListWithRetry = retried(fetchGamesList)
