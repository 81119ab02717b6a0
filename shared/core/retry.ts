import { sleep, systemClock } from './clock.ts'
import type { Clock } from './clock.ts'

class RetrySignal extends Error {
  override name = 'Retry'
}

/** Thrown by a `withRetry` callback to ask for another attempt. */
export const Retry = new RetrySignal('Another attempt was asked for outside a retry loop')

export interface RetryContext<Storage> {
  resetRetryAttempt(): void
  /** Keeps its value from one attempt to the next. */
  storage: Storage | undefined
}

export interface RetryOptions {
  backoff?: (attempt: number) => number
  clock?: Clock
  /** Cuts the wait before the next attempt short; the callback then decides what an abort means. */
  signal?: AbortSignal
}

/** No wait before attempt 1, then at least 8 s, doubling from attempt 7 on without an upper bound. */
export const defaultBackoff = (attempt: number): number =>
  attempt <= 1 ? 0 : Math.max(500 * 2 ** (attempt - 2), 8000)

/**
 * Runs the callback until it returns, again after each thrown `Retry`. There is no limit of attempts:
 * the callback stops by returning, as a rule once its attempt number, counted from 0, reaches its own limit.
 */
export async function withRetry<T, Storage = unknown>(
  callback: (attempt: number, context: RetryContext<Storage>) => T | Promise<T>,
  { backoff = defaultBackoff, clock = systemClock, signal }: RetryOptions = {},
): Promise<T> {
  let attempt = 0
  const context: RetryContext<Storage> = {
    storage: undefined,
    resetRetryAttempt: () => {
      attempt = 0
    },
  }
  while (true) {
    try {
      return await callback(attempt, context)
    } catch (thrown) {
      if (thrown !== Retry) throw thrown
    }
    attempt += 1
    await sleep(backoff(attempt), clock, signal)
  }
}
