/**
 * Hitches, which are drops of the frame rate, and the sessions in which they happened. The hooks return null for what
 * the backend doesn't find.
 */
import {
  fetchAggregatedHitches,
  fetchHitch,
  fetchHitchList,
  fetchHitchSessions,
} from '../../../../shared/api/hitches/operations.ts'
import { mapRight } from '../../../../shared/core/result.ts'
import {
  cachedQuery,
  everyPage,
  joinById,
  nullIfMissing,
  repeating,
  retried,
} from '../../../foundation/backend/backend.ts'
import type { OfGame } from '../../../foundation/backend/backend.ts'

export const useHitchList = cachedQuery('HITCH_LIST', nullIfMissing(retried(fetchHitchList)))
/**
 * Unlike the others, this fails if the hitch is missing. It also never shows the previous hitch while loading, whose
 * clip would be the wrong one.
 */
export const useHitch = cachedQuery('HITCH_DETAIL', retried(fetchHitch), {
  forgets: true,
  // Each request returns a new address for the clip, which would restart the video.
  freshForMs: 5 * 60_000,
})
export const useAggregatedHitches = cachedQuery(
  'HITCH_AGGREGATE',
  nullIfMissing(retried(fetchAggregatedHitches)),
)
export const useHitchSessions = cachedQuery('HITCH_SESSIONS', nullIfMissing(retried(fetchHitchSessions)))

interface OfSession extends OfGame {
  sessionId: string
}

/** Uses large pages, because long sessions have thousands of hitches. */
const everyHitch = everyPage(retried(fetchHitchList), { rowsPerPage: 200 })

/** All hitches of one session, newest first. */
export const useHitchesOfSession = cachedQuery(
  'HITCHES_OF_SESSION',
  nullIfMissing(
    repeating(async (session: OfSession) =>
      // New hitches may arrive while the pages load and shift them, so some come twice.
      mapRight(await everyHitch(session), (hitches) => joinById(hitches, ({ id }) => id)),
    ),
  ),
  { forgets: true },
)

/** The backend has no request for a single session, so this searches for its id. */
export const useHitchSession = cachedQuery(
  'HITCH_SESSION',
  nullIfMissing(
    repeating(async ({ sessionId, ...game }: OfSession) =>
      mapRight(
        await retried(fetchHitchSessions)({ ...game, search: sessionId }),
        ({ data }) => data.find(({ id }) => id === sessionId) ?? null,
      ),
    ),
  ),
  { forgets: true },
)
