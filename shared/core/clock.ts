import type { Unsubscribe } from './events.ts'

/** All waits use a clock, so that tests can pass in a fake one. */
export interface Clock {
  now(): number
  /** Returns a function that cancels the timer. */
  after(ms: number, run: () => void): Unsubscribe
}

export const DAY_MS = 24 * 60 * 60 * 1000

/** The maximum delay of `setTimeout`. With a longer one it fires immediately. */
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

/**
 * Repeats the work until the returned function is called. Waits `ms` before each run, counted from the end of the one
 * before.
 */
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
 * Runs `run` after `ms`, for example to give up on a silent server. A plain timer would fire as soon as the machine
 * wakes from sleep, before the server could answer. Here the time is split into steps, and a sleep uses up only one.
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

/** Resolves early if the signal aborts. Never rejects. */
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

/** Waits until the work has ended, but at most for `ms`. Resolves to whether it has ended. */
export async function waitAtMost(
  ms: number,
  work: Promise<unknown>,
  clock: Clock = systemClock,
): Promise<boolean> {
  const patience = new AbortController()
  try {
    return await Promise.race([work.then(() => true), sleep(ms, clock, patience.signal).then(() => false)])
  } finally {
    patience.abort()
  }
}
