import { setImmediate } from 'node:timers/promises'

const LONGEST_TURN_MS = 10

export interface Turn {
  /** Quick enough to be asked at every entry of a long list. */
  isOver(): boolean
  /** Lets everything else that waits for the main loop go first. */
  next(): Promise<void>
}

/**
 * For loops over perhaps a hundred thousand files, meanwhile the page gets its answers:
 * `for (const file of files) { if (turn.isOver()) await turn.next(); … }`
 */
export function beginTurn(): Turn {
  let startMs = performance.now()
  return {
    isOver: () => performance.now() - startMs > LONGEST_TURN_MS,
    async next() {
      await setImmediate()
      startMs = performance.now()
    },
  }
}
