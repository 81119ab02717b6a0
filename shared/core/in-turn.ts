/** Gives what the task gives. One that fails fails alone. A task that waits for a later one waits for ever. */
export type InTurn = <T>(task: () => T | Promise<T>) => Promise<T>

/**
 * Work that must not overlap: one task at a time, first in, first out.
 *
 *   const saveInTurn = inTurn()
 *   await saveInTurn(() => changeSettings({ cardSize }))
 */
export function inTurn(): InTurn {
  const outcomes: Promise<unknown>[] = []
  const forget = () => void outcomes.shift()

  async function runAfter<T>(before: Promise<unknown> | undefined, task: () => T | Promise<T>): Promise<T> {
    if (before) await before.catch(() => {})
    return task()
  }

  return (task) => {
    const outcome = runAfter(outcomes.at(-1), task)
    outcomes.push(outcome)
    outcome.then(forget, forget)
    return outcome
  }
}
