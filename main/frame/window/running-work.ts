/** What a quit would interrupt. Each installer adds its own test, so that nobody keeps a list of them. */
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { service } from '../hub.ts'

export interface RunningWork {
  /** `isRunning` is asked at every quit. */
  add(isRunning: () => boolean): Unsubscribe
  isAnyRunning(): boolean
}

export const runningWork = service<RunningWork>('running work')

export function makeRunningWork(): RunningWork {
  const tests = new Set<{ isRunning: () => boolean }>()
  return {
    add(isRunning) {
      const entry = { isRunning }
      tests.add(entry)
      return () => void tests.delete(entry)
    },
    isAnyRunning: () => [...tests].some(({ isRunning }) => isRunning()),
  }
}
