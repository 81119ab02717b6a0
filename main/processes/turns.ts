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

const NAMES_AT_ONCE = 10_000

/** As `toSorted()` does it, which keeps the main loop for 40 ms when it gets a hundred thousand names. */
export async function sortInTurns(names: readonly string[]): Promise<string[]> {
  const turn = beginTurn()
  let runs: string[][] = []
  for (let at = 0; at < names.length; at += NAMES_AT_ONCE) {
    if (turn.isOver()) await turn.next()
    runs.push(names.slice(at, at + NAMES_AT_ONCE).sort())
  }
  while (runs.length > 1) {
    const merged: string[][] = []
    for (let at = 0; at < runs.length; at += 2) merged.push(await merge(runs[at]!, runs[at + 1] ?? [], turn))
    runs = merged
  }
  return runs[0] ?? []
}

async function merge(some: readonly string[], others: readonly string[], turn: Turn): Promise<string[]> {
  const merged: string[] = []
  let [at, otherAt] = [0, 0]
  while (at < some.length || otherAt < others.length) {
    if (turn.isOver()) await turn.next()
    const isNext = otherAt === others.length || (at < some.length && some[at]! <= others[otherAt]!)
    merged.push(isNext ? some[at++]! : others[otherAt++]!)
  }
  return merged
}
