import { useEffect, useEffectEvent, useState } from 'react'

import { repeat, systemClock } from '../../../shared/core/clock.ts'

const PAUSE_MS = 10_000

/**
 * Retries a request that the hub can't open without, every ten seconds after its first failure. Returns the last
 * failure, or null before the first one. It also returns the failure during a retry, so that the screen doesn't
 * flicker.
 */
export function useRepeatedTries<Failure>(failure: Failure | null, tryAgain: () => unknown): Failure | null {
  const [last, setLast] = useState(failure)
  if (failure && failure !== last) setLast(() => failure)
  const hasFailed = last !== null
  const tryNow = useEffectEvent(tryAgain)
  useEffect(() => (hasFailed ? repeat(systemClock, PAUSE_MS, () => tryNow()) : undefined), [hasFailed])
  return last
}
