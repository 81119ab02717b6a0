import { useEffect, useEffectEvent, useState } from 'react'

import { repeat, systemClock } from '../../../shared/core/clock.ts'

const PAUSE_MS = 10_000

/**
 * For what the hub cannot open without: after a failure it is asked for again and again. Until that succeeds the
 * failure stays in sight, so that nothing changes under the member's hand. Null before the first failure.
 */
export function useRepeatedTries<Failure>(failure: Failure | null, tryAgain: () => unknown): Failure | null {
  const [last, setLast] = useState(failure)
  if (failure && failure !== last) setLast(() => failure)
  const hasFailed = last !== null
  const tryNow = useEffectEvent(tryAgain)
  useEffect(() => (hasFailed ? repeat(systemClock, PAUSE_MS, () => tryNow()) : undefined), [hasFailed])
  return last
}
