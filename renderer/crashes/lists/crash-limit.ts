import { useEffect, useState } from 'react'

import { systemClock } from '../../../shared/core/clock.ts'
import { useSubscribedEvent } from '../../page-shell/events/events.ts'

/** Whether the studio has reached its limit of crash reports, and when the limit resets. */
export function useCrashLimitReached() {
  const { crashLimitReached: stream } = useSubscribedEvent()
  const [now, setNow] = useState(Date.now)
  const told = stream?.messages.length ? stream.messages : (stream?.messageHistories?.data ?? [])
  const limit = told.find(({ payload }) => Date.parse(payload.refresh_at) > now)
  const limitResetAt = limit?.payload.refresh_at ?? ''

  useEffect(() => {
    if (!limitResetAt) return undefined
    const end = Date.parse(limitResetAt)
    // Timers may fire slightly early. `now` must not be before the end, because nothing would check again.
    return systemClock.after(end - Date.now(), () => setNow(Math.max(end, Date.now())))
  }, [limitResetAt])
  return { isCrashLimitReached: limit !== undefined, limitResetAt }
}
