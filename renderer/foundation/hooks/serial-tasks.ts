type Task<T> = () => T | Promise<T>

interface Entry extends PromiseWithResolvers<unknown> {
  task: Task<unknown>
}

/** One asynchronous task at a time, first in, first out. A task that fails fails alone. */
function make() {
  const entries: Entry[] = []
  let isRunning = false

  async function runAll() {
    if (isRunning) return
    isRunning = true
    for (let entry = entries[0]; entry; entry = entries[0]) {
      try {
        entry.resolve(await entry.task())
      } catch (error) {
        entry.reject(error)
      }
      entries.shift()
    }
    isRunning = false
  }

  return {
    enqueueTask<T>(task: Task<T>): Promise<T> {
      const entry: Entry = { ...Promise.withResolvers<unknown>(), task }
      entries.push(entry)
      void runAll()
      return entry.promise as Promise<T>
    },
    /** Settles as the task at that place does; the running one stands at 0. Null when there is none. */
    clonePromiseAt: (index: number): Promise<unknown> | null =>
      entries[index]?.promise.then((outcome) => outcome) ?? null,
  }
}

export const SerialTasks = { make }
