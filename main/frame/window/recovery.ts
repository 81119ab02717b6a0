/** Decides how a window with a crashed page is replaced. A page that keeps crashing must not keep the machine busy. */
import type { Clock } from '../../../shared/core/clock.ts'

const PAUSES_MS = [0, 1000, 3000, 10_000]
/** A crash after such a long time has a new reason, so counting starts again. */
const HEALTHY_MS = 60_000

export interface Recovery {
  /** Returns how long to wait before opening the next window, or null after too many crashes. */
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
