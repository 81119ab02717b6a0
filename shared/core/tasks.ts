import { sleep, systemClock } from './clock.ts'
import type { Clock } from './clock.ts'

/** Completes on the next turn of the event loop, after pending input and output. */
export const nextTask = (): Promise<void> => new Promise((resolve) => setTimeout(resolve, 0))

/** Runs the work on the next turn of the event loop. */
export async function asTask<T>(work: () => T | Promise<T>): Promise<T> {
  await nextTask()
  return work()
}

/** A sleep whose timer starts on the next turn. */
export const sleepTask = (ms: number, clock: Clock = systemClock): Promise<void> =>
  asTask(() => sleep(ms, clock))

export interface CancellableTrigger<T = unknown> {
  promise: Promise<T>
  /** Stops the trigger, which may then never fire. */
  cancel(): void
}

export const createDummyTrigger = (): CancellableTrigger<true> => ({
  promise: Promise.resolve(true),
  cancel() {},
})

export function createSleepTrigger(ms: number, clock: Clock = systemClock): CancellableTrigger<void> {
  const { promise, resolve } = Promise.withResolvers<void>()
  return { promise, cancel: clock.after(ms, resolve) }
}

/** Completes with the first trigger that fires, then cancels them all. */
export async function joinCancellableTriggers<T>(triggers: readonly CancellableTrigger<T>[]): Promise<T> {
  const first = await Promise.race(triggers.map((trigger) => trigger.promise))
  for (const trigger of triggers) trigger.cancel()
  return first
}

/** A wait that can be cut short. An exit asked for before a wait begins has no effect on it. */
export function makeInterruptibleBlock(clock: Clock = systemClock) {
  const waiting = new Set<() => void>()
  return {
    waitBlock: (ms: number): Promise<void> =>
      new Promise((resolve) => {
        const end = () => {
          stopTimer()
          waiting.delete(end)
          resolve()
        }
        const stopTimer = clock.after(ms, end)
        waiting.add(end)
      }),
    attemptExit: () => {
      for (const end of waiting) end()
    },
  }
}
