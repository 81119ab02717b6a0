import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'

export interface TurnedClock extends Clock {
  /**
   * Moves the clock ahead, as if a laptop had been closed for so long. Timers that came due in that time run once,
   * now.
   */
  turn(ms: number): void
}

/** Runs like the machine's clock until it is moved ahead. */
export function turnedClock(): TurnedClock {
  let aheadMs = 0
  const now = () => systemClock.now() + aheadMs
  const timers = new Set<{ dueAt: number; fire(): void }>()
  return {
    now,
    after(ms, run) {
      const stop = () => {
        stopTimer()
        timers.delete(timer)
      }
      const fire = () => {
        stop()
        run()
      }
      const timer = { dueAt: now() + ms, fire }
      const stopTimer = systemClock.after(ms, fire)
      timers.add(timer)
      return stop
    },
    turn(ms) {
      aheadMs += ms
      const due = [...timers].filter(({ dueAt }) => dueAt <= now()).toSorted((a, b) => a.dueAt - b.dueAt)
      for (const timer of due) if (timers.has(timer)) timer.fire()
    },
  }
}
