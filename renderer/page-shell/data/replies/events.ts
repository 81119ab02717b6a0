/** Reports from players' machines: single crashes and feedback. */
import {
  fetchCrashEvent,
  fetchCrashEventFiles,
  fetchDxDiagDump,
  fetchIssueEventList,
  fetchNamespaceEventList,
  updateCrashEvent,
} from '../../../../shared/api/crash-events/operations.ts'
import { fetchGameCrashGraph } from '../../../../shared/api/crash-summaries/operations.ts'
import { fetchFeedbackList } from '../../../../shared/api/feedback/operations.ts'
import { fetchSession } from '../../../../shared/api/play-sessions/operations.ts'
import { fetchVantorUserInfo } from '../../../../shared/api/vantor/operations.ts'
import { mapRight } from '../../../../shared/core/result.ts'
import {
  cachedQuery,
  editNow,
  endlessList,
  everyPage,
  fetchState,
  joinById,
  mutation,
  once,
  repeating,
  retried,
} from '../../../foundation/backend/backend.ts'
import type { Caller } from '../../../foundation/backend/backend.ts'
import { freshErrors } from './screen-errors.ts'

export const useIssueEventList = fetchState(retried(fetchIssueEventList), freshErrors)
export const useNamespaceEventList = fetchState(retried(fetchNamespaceEventList), {
  ...freshErrors,
  overlaps: true,
  isEnough: ({ data }) => data.length > 0,
})
export const useGameCrashGraph = fetchState(retried(fetchGameCrashGraph), freshErrors)

/** The events of one issue, loaded page by page. */
export const useIssueEvents = endlessList('issueEvents', retried(fetchIssueEventList), ({ id }) => id)

export const useCrashEvent = fetchState(retried(fetchCrashEvent), freshErrors)
export const useCrashEventFiles = fetchState(retried(fetchCrashEventFiles), freshErrors)
export const useDxDiagDump = fetchState(retried(fetchDxDiagDump), freshErrors)
/** The play session that ended with the crash. */
export const useCrashSession = fetchState(retried(fetchSession), freshErrors)
/** The player, as known to the game's own platform. */
export const usePlatformPlayer = fetchState(retried(fetchVantorUserInfo), freshErrors)

/** The ids that all requests about a crash need. */
export interface EventNames {
  namespace: string
  gameId: string
  gameVersionId: string
  issueId: string
  eventId: string
}

interface CommentEdit extends Caller, EventNames {
  begun: { comment: string }
  wanted: { comment: string }
}

export const useUpdateCrashEvent = mutation(
  ({ begun, wanted, ...event }: CommentEdit) =>
    editNow({
      read: () => once(fetchCrashEvent)(event),
      begun,
      wanted,
      write: ({ seen, comment }) => once(updateCrashEvent)({ ...event, seen, comment }),
    }),
  freshErrors,
)

/** Its errors contain the backend's own message, unlike those of the hook with the same name for feedback tickets. */
export const useFeedbackList = fetchState(retried(fetchFeedbackList), { keepsError: true })

const everyFeedback = everyPage(retried(fetchFeedbackList))
export const useAllFeedbackList = cachedQuery(
  'allFeedback',
  repeating(async (playtest: Parameters<typeof everyFeedback>[0]) =>
    // New feedback may arrive while the pages load and shift them, so some comes twice.
    mapRight(await everyFeedback(playtest), (feedback) => joinById(feedback, ({ id }) => id)),
  ),
)
