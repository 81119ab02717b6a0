/** Knows the work that a quit would interrupt. Each installer adds its own check, so there is no central list. */
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { service } from '../hub.ts'

export interface RunningWork {
  /** `isRunning` is called at every quit. For work that cannot continue later, `loss` says what the member loses. */
  add(isRunning: () => boolean, loss?: string): Unsubscribe
  isAnyRunning(): boolean
  listLosses(): string[]
}

export const runningWork = service<RunningWork>('running work')

export function makeRunningWork(): RunningWork {
  const tests = new Set<{ isRunning: () => boolean; loss: string }>()
  return {
    add(isRunning, loss = '') {
      const entry = { isRunning, loss }
      tests.add(entry)
      return () => void tests.delete(entry)
    },
    isAnyRunning: () => [...tests].some(({ isRunning }) => isRunning()),
    listLosses() {
      const losses = [...tests].flatMap(({ isRunning, loss }) => (loss && isRunning() ? [loss] : []))
      // Several platforms may be sending builds to devkits at once, with the same loss.
      return [...new Set(losses)]
    },
  }
}
