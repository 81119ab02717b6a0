import { systemClock } from '../../../shared/core/clock.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { isRight } from '../../../shared/core/result.ts'
import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import { fetchGuardEvents } from '../../../shared/request/guards.ts'
import { StatusCodes } from '../../../shared/request/status-codes.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { AppStateSessionHelper } from '../../foundation/state/state.ts'

/** If even a token this new is refused, another one won't help, and the hub would renew it forever. */
const NEW_TOKEN_MS = 10_000

/** A refused call fails for good after eight seconds, and its screen would then show an error. */
const OUTAGE_AFTER_MS = 5000

/**
 * Renews the token when the backend refuses a call because of it. The call itself is retried elsewhere. `onOutage` is
 * called with true when no token comes, and with false once the wait is over.
 */
export function refreshSessionWhenRefused(onOutage: (isSignInDown: boolean) => void): Unsubscribe {
  let refreshedAtMs = -Infinity
  let isRefreshing = false
  return fetchGuardEvents.subscribe('error', async (failure) => {
    const isRefused = ExtendedFetchErrorsHelper.matchHTTPError(failure, StatusCodes.UNAUTHORIZED)
    // Several calls are often refused at once. Without these checks, a late refusal would renew the token again.
    if (!isRefused || isRefreshing || performance.now() - refreshedAtMs < NEW_TOKEN_MS) return
    isRefreshing = true
    let isSignInDown = false
    const stopTimer = systemClock.after(OUTAGE_AFTER_MS, () => onOutage((isSignInDown = true)))
    try {
      if (isRight(await AppStateSessionHelper.refreshSession())) refreshedAtMs = performance.now()
    } catch (thrown) {
      reportTo('[session] / refresh')(thrown)
    } finally {
      stopTimer()
      if (isSignInDown) onOutage(false)
      isRefreshing = false
    }
  })
}
