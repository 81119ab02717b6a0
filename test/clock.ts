import type { Clock } from '../shared/core/clock.ts'

export interface ManualClock extends Clock {
  /** Moves the time ahead. Fires all timers that come due, in order, and lets the code that they trigger run. */
  advance(ms: number): Promise<void>
  /** The number of waiting timers. */
  pending(): number
}

/** Waits for a few turns of the event loop, so that pending promises and I/O can continue. */
async function settle(): Promise<void> {
  for (let turn = 0; turn < 5; turn++) await new Promise((resolve) => setImmediate(resolve))
}

/** A clock that moves only when a test moves it. */
export function manualClock(start = Date.UTC(2027, 0, 4, 9)): ManualClock {
  let now = start
  let order = 0
  const timers = new Map<number, { at: number; run: () => void }>()

  const nextDue = (until: number) =>
    [...timers].filter(([, { at }]) => at <= until).sort(([a, x], [b, y]) => x.at - y.at || a - b)[0]

  return {
    now: () => now,
    pending: () => timers.size,
    after(ms, run) {
      const id = order++
      timers.set(id, { at: now + Math.max(0, ms), run })
      return () => timers.delete(id)
    },
    async advance(ms) {
      const until = now + ms
      await settle()
      for (let due = nextDue(until); due; due = nextDue(until)) {
        const [id, { at, run }] = due
        timers.delete(id)
        now = at
        run()
        await settle()
      }
      now = until
    },
  }
}

/** A clock that runs many times faster than real time. Hubs in different processes see the same time. */
export const hurriedClock = (speed: number): Clock => ({
  now: () => Date.now() * speed,
  after(ms, run) {
    const timer = setTimeout(run, ms / speed)
    return () => clearTimeout(timer)
  },
})
