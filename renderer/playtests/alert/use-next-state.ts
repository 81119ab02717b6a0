import { useEffect, useEffectEvent } from 'react'

import { ChannelPlaytestState } from '../../../shared/api/channels/records.ts'
import type { ChannelPlaytest } from '../../../shared/api/channels/records.ts'

/** When the backend will change the state by itself. Null if that is not planned. */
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
 * Calls `onDue` when the state should have changed, and again until it has. The backend may be a moment late, or much
 * later, so the pauses grow. Each call is awaited, since another one would cancel the request that is still running.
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
      // The pause is a tenth of the delay so far. Waiting for the due time takes several timers, since one of more
      // than 24 days would fire at once.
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
