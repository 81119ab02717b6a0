/** Drops of the frame rate, and the sessions in which they happened. What the backend does not find is null. */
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
/** A drop that is missing is an error, and none shows the clip of another one. */
export const useHitch = cachedQuery('HITCH_DETAIL', retried(fetchHitch), {
  forgets: true,
  // A new address of the same clip would begin it again.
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

/** Long sessions have thousands. */
const everyHitch = everyPage(retried(fetchHitchList), { rowsPerPage: 200 })

/** All drops of one session, newest first. */
export const useHitchesOfSession = cachedQuery(
  'HITCHES_OF_SESSION',
  nullIfMissing(
    repeating(async (session: OfSession) =>
      // More may come in while it is read, and shift the pages.
      mapRight(await everyHitch(session), (hitches) => joinById(hitches, ({ id }) => id)),
    ),
  ),
  { forgets: true },
)

/** The backend gives single sessions only as the result of a search. */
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
