/**
 * Returns the task's result or rejects with its error. Later tasks run in either case. Never wait for a later task
 * inside a task: that is a deadlock.
 */
export type InTurn = <T>(task: () => T | Promise<T>) => Promise<T>

/**
 * Creates a queue that runs one task at a time, in the order of the calls.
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
