import type { Unsubscribe } from '../../../shared/core/events.ts'
import { isRight } from '../../../shared/core/result.ts'
import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import { fetchGuardEvents } from '../../../shared/request/guards.ts'
import { StatusCodes } from '../../../shared/request/status-codes.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { AppStateSessionHelper } from '../../foundation/state/state.ts'

/** A token as new as this is not why the backend refuses. Asking for the next one would never end. */
const NEW_TOKEN_MS = 10_000

/** Whatever call is refused for its token, the page gets a new one. The call itself repeats by its own rule. */
export function refreshSessionWhenRefused(): Unsubscribe {
  let refreshedAtMs = -Infinity
  let isRefreshing = false
  return fetchGuardEvents.subscribe('error', async (failure) => {
    const isRefused = ExtendedFetchErrorsHelper.matchHTTPError(failure, StatusCodes.UNAUTHORIZED)
    // Calls are refused side by side. A second wish could arrive after the first is granted, and renew the new token.
    if (!isRefused || isRefreshing || performance.now() - refreshedAtMs < NEW_TOKEN_MS) return
    isRefreshing = true
    try {
      if (isRight(await AppStateSessionHelper.refreshSession())) refreshedAtMs = performance.now()
    } catch (thrown) {
      reportTo('[session] / refresh')(thrown)
    } finally {
      isRefreshing = false
    }
  })
}
