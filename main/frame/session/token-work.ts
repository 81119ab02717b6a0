import { sleep } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import { defaultBackoff, Retry, withRetry } from '../../../shared/core/retry.ts'
import type { APIParamUnauthorized } from '../../../shared/request/api-param.ts'
import { isAnswerLost } from '../../../shared/request/failures.ts'
import type { ExtendedFetchErrors, FetchErrors } from '../../../shared/request/failures.ts'
import { withConfigurableRetry } from '../../../shared/request/request-retry.ts'
import { is5xx, StatusCodes } from '../../../shared/request/status-codes.ts'
import type { RefreshResult } from '../../../shared/session/channels.ts'
import { SessionHelper } from '../../../shared/session/session.ts'
import type { SessionWithClientId } from '../../../shared/session/session.ts'
import { refreshToken, revokeToken } from '../../../shared/session/token-client.ts'
import { fileLoggerMain } from '../logs/logs.ts'

export interface TokenWork {
  apiParam: APIParamUnauthorized
  clock: Clock
}

const OFFLINE_PAUSE_MS = 1000
/** All backend calls wait for a refresh, so the end of an outage must be noticed soon, even after hours offline. */
const LONGEST_PAUSE_MS = 10_000

export const logUnreadableToken = ({ scope, ...message }: { scope: string }) =>
  fileLoggerMain({ scope, type: 'error', message })

/**
 * Without a network or a complete response, or while the sign-in service is down or busy, nothing was refused, so the
 * member stays signed in.
 */
const isUnanswered = (failure: FetchErrors): boolean =>
  failure.load.sign === 'FetchErrorNetwork' ||
  isAnswerLost(failure) ||
  (failure.load.sign === 'FetchErrorWithResponse' &&
    (is5xx(failure.load.data.code) || failure.load.data.code === StatusCodes.TOO_MANY_REQUESTS))

/** Retries until the sign-in service answers. Resolves to null when it was cancelled. */
export function renewSession(
  session: SessionWithClientId,
  { apiParam, clock }: TokenWork,
  calledOff: AbortSignal,
  onOutage: () => void,
): Promise<RefreshResult | null> {
  const { client_id, refresh_token } = session
  return withRetry(
    async () => {
      if (calledOff.aborted) return null
      const reply = await refreshToken({ apiParam, clientId: client_id, refreshToken: refresh_token })
      if (isLeft(reply)) {
        if (!isUnanswered(reply.left)) return reply
        if (reply.left.load.sign === 'FetchErrorWithResponse') onOutage()
        await sleep(OFFLINE_PAUSE_MS, clock, calledOff)
        throw Retry
      }
      const renewed = SessionHelper.intoDestructured({ ...reply.right, client_id }, logUnreadableToken)
      return renewed ? right(renewed) : left(null)
    },
    {
      clock,
      signal: calledOff,
      backoff: (attempt) => Math.min(defaultBackoff(attempt), LONGEST_PAUSE_MS - OFFLINE_PAUSE_MS),
    },
  )
}

function chooseRevocationPause({ load }: ExtendedFetchErrors, attempt: number): number | null {
  const mayPass =
    load.sign === 'FetchErrorNetwork' || (load.sign === 'FetchErrorWithResponse' && is5xx(load.data.code))
  return mayPass && attempt < 4 ? 2 ** attempt * 500 : null
}

/**
 * Revokes the refresh token first, since it could be used to get another access token. Once `hurry` aborts, each token
 * is sent at most once more.
 */
export async function revokeTokens(
  session: SessionWithClientId,
  { apiParam, clock }: TokenWork,
  hurry: AbortSignal,
): Promise<void> {
  for (const revokableToken of [session.refresh_token, session.access_token]) {
    await withConfigurableRetry(
      () => revokeToken({ apiParam, clientId: session.client_id, revokableToken }),
      {
        retryStrategyFn: (failure, attempt) =>
          hurry.aborted ? null : chooseRevocationPause(failure, attempt),
        clock,
        signal: hurry,
      },
    )
  }
}
