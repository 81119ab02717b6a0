import { sleep, systemClock } from '../core/clock.ts'
import type { Clock } from '../core/clock.ts'
import { Retry, withRetry } from '../core/retry.ts'
import { isLeft } from '../core/result.ts'
import type { Result } from '../core/result.ts'
import type { ExtendedFetchErrors } from './failures.ts'
import { is5xx, StatusCodes } from './status-codes.ts'

/**
 * Decides after a failure: how long to wait before the next attempt, or null to give up. `attempt` is the
 * number that the failing attempt had, counted from 0. The retry loop adds its own backoff to the wait.
 */
export type RetryStrategy<E> = (failure: E, attempt: number) => number | null

export interface RequestRetryOptions<E> {
  retryStrategyFn?: RetryStrategy<E>
  /** True when another kind of trouble has begun, so that the numbering starts again. */
  retryAttemptResetFlagFn?: (previous: E | null, current: E | null) => boolean
  maxResetCount?: number
  clock?: Clock
}

export const standardRetryStrategy: RetryStrategy<ExtendedFetchErrors> = ({ load }, attempt) => {
  if (load.sign === 'FetchErrorWithResponse') {
    if (load.data.code === StatusCodes.UNAUTHORIZED && attempt < 2) return 50
    if (is5xx(load.data.code) && attempt < 4) return 1000 * attempt
  }
  return load.sign === 'FetchErrorNetwork' && attempt < 4 ? 1000 : null
}

export function standardResetTest(
  previous: ExtendedFetchErrors | null,
  current: ExtendedFetchErrors | null,
): boolean {
  if (!previous || !current) return false
  const [before, now] = [previous.load, current.load]
  if (before.sign === 'MissingSessionError' || now.sign === 'MissingSessionError') return false
  if (before.sign === 'FetchErrorWithResponse' && now.sign === 'FetchErrorWithResponse') {
    return before.data.code !== now.data.code
  }
  return before.sign !== 'FetchErrorDecode' && before.sign !== now.sign
}

/** Calls again for as long as the strategy asks for it, and gives the last result. */
export function withConfigurableRetry<E extends ExtendedFetchErrors, A>(
  attemptFn: () => Promise<Result<E, A>>,
  {
    retryStrategyFn = standardRetryStrategy,
    retryAttemptResetFlagFn = standardResetTest,
    maxResetCount = 2,
    clock = systemClock,
  }: RequestRetryOptions<E> = {},
): Promise<Result<E, A>> {
  let resetCount = 0
  let lastError: E | null = null
  return withRetry(
    async (attempt, context) => {
      const result = await attemptFn()
      const failure = isLeft(result) ? result.left : null
      if (resetCount < maxResetCount && retryAttemptResetFlagFn(lastError, failure)) {
        context.resetRetryAttempt()
        resetCount += 1
      }
      lastError = failure
      const waitMs = failure && retryStrategyFn(failure, attempt)
      if (waitMs === null) return result
      await sleep(waitMs, clock)
      throw Retry
    },
    { clock },
  )
}

export const withStandardizedRetry = <E extends ExtendedFetchErrors, A>(
  attemptFn: () => Promise<Result<E, A>>,
  clock?: Clock,
): Promise<Result<E, A>> => withConfigurableRetry(attemptFn, clock && { clock })
