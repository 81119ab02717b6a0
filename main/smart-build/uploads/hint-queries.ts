/** Searches for platform hints. The page first starts a query, and fetches its result later. */
import { randomUUID } from 'node:crypto'

import type { Clock } from '../../../shared/core/clock.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { PlatformHints, PlatformHintsError } from '../../../shared/installers/upload-records.ts'
import { queryPlatformHints } from './platform-hints.ts'

/** Results are deleted after this time, because a page that was closed never fetches them. */
const KEPT_MS = 10_000

type Answer = Result<PlatformHintsError, PlatformHints>

export function makeHintQueries(clock: Clock) {
  const queries = new Map<string, { answer: Promise<Answer>; stopper: AbortController }>()

  return {
    initiateQueryPlatformHint({ dirPath }: { dirPath: string }): string {
      const id = randomUUID()
      const stopper = new AbortController()
      const answer = queryPlatformHints(dirPath, stopper.signal)
      queries.set(id, { answer, stopper })
      void answer.then(() => clock.after(KEPT_MS, () => queries.delete(id)))
      return id
    },
    async grabQueryPlatformHint(id: string): Promise<Answer | null> {
      const query = queries.get(id)
      if (!query) return null
      const answer = await query.answer
      queries.delete(id)
      return query.stopper.signal.aborted ? null : answer
    },
    cancelQueryPlatformHint(id: string): void {
      queries.get(id)?.stopper.abort()
    },
  }
}
