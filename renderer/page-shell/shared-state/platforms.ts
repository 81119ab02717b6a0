import { fetchPlatformList } from '../../../shared/api/builds/operations.ts'
import type { Platform } from '../../../shared/api/builds/records.ts'
import { cachedQuery, everyPage, once } from '../../foundation/backend/backend.ts'
import { useMember } from '../../foundation/state/state.ts'

const usePlatformsOf = cachedQuery('platforms', everyPage(once(fetchPlatformList)), { freshForMs: Infinity })

const none: readonly Platform[] = []

/** The platforms of the member's studio. Builds and tracks refer to them by id. */
export function usePlatforms() {
  const { data = none, error, isFetching, refetch } = usePlatformsOf({ namespace: useMember().namespace })
  return { data, error, isFetching, readAgain: () => void refetch() }
}
