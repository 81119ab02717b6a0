import { sleep, systemClock } from './clock.ts'
import type { Clock } from './clock.ts'

class RetrySignal extends Error {
  override name = 'Retry'
}

/** Throw this in the callback of `withRetry` to request another attempt. */
export const Retry = new RetrySignal('Another attempt was asked for outside a retry loop')

export interface RetryContext<Storage> {
  resetRetryAttempt(): void
  /** Survives from one attempt to the next. */
  storage: Storage | undefined
}

export interface RetryOptions {
  backoff?: (attempt: number) => number
  clock?: Clock
  /** Aborting ends the current wait early. The next attempt still runs and has to check the signal. */
  signal?: AbortSignal
}

/** Attempt 1 follows immediately. Later waits are 8 s, and from attempt 7 on they double without a limit. */
export const defaultBackoff = (attempt: number): number =>
  attempt <= 1 ? 0 : Math.max(500 * 2 ** (attempt - 2), 8000)

/**
 * Runs the callback again each time it throws `Retry`. Attempts are counted from 0 and not limited, so the callback
 * must stop on its own.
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
