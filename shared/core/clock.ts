import type { Unsubscribe } from './events.ts'

/** Every wait of the hub goes through a clock, so that tests need not wait. */
export interface Clock {
  now(): number
  /** Returns the timer's stop. */
  after(ms: number, run: () => void): Unsubscribe
}

export const DAY_MS = 24 * 60 * 60 * 1000

/** The longest delay that the platform's timers take; above it they fire at once. */
const LONGEST_TIMER_MS = 2 ** 31 - 1

export const systemClock: Clock = { now: () => Date.now(), after }

function after(ms: number, run: () => void): Unsubscribe {
  let stopRest: Unsubscribe | undefined
  const timer = setTimeout(
    () => {
      if (ms > LONGEST_TIMER_MS) stopRest = after(ms - LONGEST_TIMER_MS, run)
      else run()
    },
    Math.min(ms, LONGEST_TIMER_MS),
  )
  return () => {
    clearTimeout(timer)
    stopRest?.()
  }
}

/** Runs again and again, each time `ms` after the work before it has ended. Returns its stop. */
export function repeat(clock: Clock, ms: number, work: () => unknown): Unsubscribe {
  let isStopped = false
  let stopTimer: Unsubscribe = () => {}
  const next = () => {
    if (isStopped) return
    stopTimer = clock.after(ms, () => void run())
  }
  const run = async () => {
    try {
      await work()
    } finally {
      next()
    }
  }
  next()
  return () => {
    isStopped = true
    stopTimer()
  }
}

export const WAKING_STEPS = 10

/**
 * For how long another one may be silent. After a sleep all timers of the machine are due at once, though nobody had the
 * time to answer: so it counts in steps, and a sleep takes away one of them.
 */
export function afterWaking(clock: Clock, ms: number, run: () => void): Unsubscribe {
  let left = WAKING_STEPS
  const stop = repeat(clock, ms / WAKING_STEPS, () => {
    left -= 1
    if (left > 0) return
    stop()
    run()
  })
  return stop
}

/** Ends early, without failing, when the signal aborts. */
export function sleep(ms: number, clock: Clock = systemClock, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    if (signal?.aborted) return resolve()
    const wake = () => {
      stopTimer()
      signal?.removeEventListener('abort', wake)
      resolve()
    }
    const stopTimer = clock.after(ms, wake)
    signal?.addEventListener('abort', wake)
  })
}
