const LONGEST_TURN_MS = 10

/** `setImmediate` exists only in Node. The page uses a timer instead, which takes at most 4 ms longer. */
const { setImmediate: runSoon = (run: () => void) => void setTimeout(run) } = globalThis as {
  setImmediate?: (run: () => void) => unknown
}

export interface Turn {
  /** Fast enough to call for every entry of a long list. */
  isOver(): boolean
  /** Lets all other pending work run first. */
  next(): Promise<void>
}

/**
 * Keeps long loops, for example over a hundred thousand files, from blocking the event loop:
 *
 *   for (const file of files) {
 *     if (turn.isOver()) await turn.next()
 *     …
 *   }
 */
export function beginTurn(): Turn {
  let startMs = performance.now()
  return {
    isOver: () => performance.now() - startMs > LONGEST_TURN_MS,
    async next() {
      await new Promise<void>((resolve) => void runSoon(resolve))
      startMs = performance.now()
    },
  }
}

const NAMES_AT_ONCE = 10_000

/** Like `toSorted()`, which would block the event loop for 40 ms with a hundred thousand names. */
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
