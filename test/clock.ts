import type { Clock } from '../shared/core/clock.ts'

export interface ManualClock extends Clock {
  /** Moves the time on, firing every timer that comes due, in order, and letting its follow-ups run. */
  advance(ms: number): Promise<void>
  /** How many timers are waiting. */
  pending(): number
}

/** Lets promise chains and pending input and output of a few turns run. */
async function settle(): Promise<void> {
  for (let turn = 0; turn < 5; turn++) await new Promise((resolve) => setImmediate(resolve))
}

/** A clock that stands still until a test moves it. */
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

/**
 * A clock that runs on its own, many times faster. Hubs in different processes agree on its time, as they
 * do on the real one.
 */
export const hurriedClock = (speed: number): Clock => ({
  now: () => Date.now() * speed,
  after(ms, run) {
    const timer = setTimeout(run, ms / speed)
    return () => clearTimeout(timer)
  },
})
