import { sleep, systemClock } from './clock.ts'
import type { Clock } from './clock.ts'

/** Resolves on the next turn of the event loop, after pending I/O. */
export const nextTask = (): Promise<void> => new Promise((resolve) => setTimeout(resolve, 0))

/** Runs the work on the next turn of the event loop. */
export async function asTask<T>(work: () => T | Promise<T>): Promise<T> {
  await nextTask()
  return work()
}

/** Like `sleep`, but the timer starts on the next turn of the event loop. */
export const sleepTask = (ms: number, clock: Clock = systemClock): Promise<void> =>
  asTask(() => sleep(ms, clock))

export interface CancellableTrigger<T = unknown> {
  promise: Promise<T>
  /** Cancels the trigger. Its promise may then never resolve. */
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

/** Waits for the first trigger, then cancels all of them. */
export async function joinCancellableTriggers<T>(triggers: readonly CancellableTrigger<T>[]): Promise<T> {
  const first = await Promise.race(triggers.map((trigger) => trigger.promise))
  for (const trigger of triggers) trigger.cancel()
  return first
}

/** A wait that `attemptExit` ends early. It has no effect on waits that start later. */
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
