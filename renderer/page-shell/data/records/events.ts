/** What players' machines have reported: crashes one by one, and what the players say themselves. */
import {
  fetchIssueEventList,
  fetchNamespaceEventList,
} from '../../../../shared/api/crash-events/operations.ts'
import { fetchGameCrashGraph } from '../../../../shared/api/crash-summaries/operations.ts'
import { fetchFeedbackList } from '../../../../shared/api/feedback/operations.ts'
import {
  cachedQuery,
  everyPage,
  fetchState,
  repeating,
  retried,
} from '../../../foundation/backend/backend.ts'
import { freshErrors, screenErrors } from './screen-errors.ts'

export const useIssueEventList = fetchState(retried(fetchIssueEventList), screenErrors)
export const useNamespaceEventList = fetchState(retried(fetchNamespaceEventList), {
  ...screenErrors,
  overlaps: true,
  isEnough: ({ data }) => data.length > 0,
})
export const useGameCrashGraph = fetchState(retried(fetchGameCrashGraph), freshErrors)

/** In the backend's words, unlike its namesake beside the feedback's tickets. */
export const useFeedbackList = fetchState(retried(fetchFeedbackList), { keepsError: true })
export const useAllFeedbackList = cachedQuery('allFeedback', repeating(everyPage(retried(fetchFeedbackList))))
