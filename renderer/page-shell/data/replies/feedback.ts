import {
  fetchFeedback,
  fetchFeedbackList,
  updateBulkTicketStatus,
} from '../../../../shared/api/feedback/operations.ts'
import { fetchState, mutation, once, retried } from '../../../foundation/backend/backend.ts'
import { screenErrors } from './screen-errors.ts'

export const useFeedback = fetchState(retried(fetchFeedback), screenErrors)
export const useFeedbackList = fetchState(retried(fetchFeedbackList), screenErrors)
export const useUpdateBulkTicketStatus = mutation(once(updateBulkTicketStatus), screenErrors)
