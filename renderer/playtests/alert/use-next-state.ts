import { useEffect, useEffectEvent } from 'react'

import { ChannelPlaytestState } from '../../../shared/api/channels/records.ts'
import type { ChannelPlaytest } from '../../../shared/api/channels/records.ts'

/** When the backend moves the playtest on by itself. Null where nobody has planned it. */
export function endOfState({ state, ...times }: ChannelPlaytest): string | null {
  switch (state) {
    case ChannelPlaytestState.open:
      return times.upcoming_time
    case ChannelPlaytestState.upcoming:
      return times.start_time
    case ChannelPlaytestState.in_progress:
      return times.end_time
    default:
      return null
  }
}

const SHORTEST_PAUSE_MS = 1000
const LONGEST_PAUSE_MS = 60_000

/**
 * The backend may take a moment longer than the clock here, or much longer: it is asked until the playtest has moved
 * on, more and more seldom. Each answer is waited for, since another question would take the place of the one that is
 * on its way.
 */
export function useNextState(playtest: ChannelPlaytest, onDue: () => unknown): void {
  const due = endOfState(playtest)
  const ask = useEffectEvent(onDue)
  useEffect(() => {
    if (due === null) return
    let timer: ReturnType<typeof setTimeout> | undefined
    let isLeft = false
    async function goOn() {
      const lateMs = Date.now() - Date.parse(due!)
      if (lateMs >= 0) await ask()
      if (isLeft) return
      // A tenth of the delay that there is already. The wait for the time itself is cut into pieces, since timers of
      // a month end at once.
      const pauseMs = lateMs < 0 ? -lateMs : Math.max(lateMs / 10, SHORTEST_PAUSE_MS)
      timer = setTimeout(() => void goOn(), Math.min(pauseMs, LONGEST_PAUSE_MS))
    }
    void goOn()
    return () => {
      isLeft = true
      clearTimeout(timer)
    }
  }, [due])
}
