import type { Unsubscribe } from '../../../shared/core/events.ts'
import { isRight } from '../../../shared/core/result.ts'
import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import { fetchGuardEvents } from '../../../shared/request/guards.ts'
import { StatusCodes } from '../../../shared/request/status-codes.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { AppStateSessionHelper } from '../../foundation/state/state.ts'

/** If even a token this new is refused, another one won't help, and the hub would renew it forever. */
const NEW_TOKEN_MS = 10_000

/** Renews the token when the backend refuses a call because of it. The call itself is retried elsewhere. */
export function refreshSessionWhenRefused(): Unsubscribe {
  let refreshedAtMs = -Infinity
  let isRefreshing = false
  return fetchGuardEvents.subscribe('error', async (failure) => {
    const isRefused = ExtendedFetchErrorsHelper.matchHTTPError(failure, StatusCodes.UNAUTHORIZED)
    // Several calls are often refused at once. Without these checks, a late refusal would renew the token again.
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
