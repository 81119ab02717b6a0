/** A window whose page crashes is replaced. One that crashes again and again must not keep the machine busy. */
import type { Clock } from '../../../shared/core/clock.ts'

const PAUSES_MS = [0, 1000, 3000, 10_000]
/** A page that has lived this long crashes for a new reason. */
const HEALTHY_MS = 60_000

export interface Recovery {
  /** How long to wait before the next window, or null when there have been enough. */
  nextPauseMs(): number | null
}

export function makeRecovery(clock: Clock): Recovery {
  let crashes = 0
  let lastCrashAt = 0
  return {
    nextPauseMs() {
      const now = clock.now()
      if (now - lastCrashAt > HEALTHY_MS) crashes = 0
      lastCrashAt = now
      const pauseMs = PAUSES_MS[crashes] ?? null
      crashes = pauseMs === null ? 0 : crashes + 1
      return pauseMs
    },
  }
}
