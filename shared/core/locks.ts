/** Locks within one process. They never wait: if a lock is taken, further work is rejected. */
import { BaseAppEvent } from './events.ts'

export class SingleExecutionLocker {
  isLocked = false

  lock(): boolean {
    if (this.isLocked) return false
    return (this.isLocked = true)
  }

  unlock(): void {
    this.isLocked = false
  }
}

/**
 * Reduces a burst of calls to the first and the last one. A call during a run only stores its arguments, and the last
 * stored ones are run afterwards. Arguments that are stored during that second run stay until another call has ended.
 */
export function withSingleExecutionLock<Args extends unknown[]>(work: (...args: Args) => Promise<unknown>) {
  const locker = new SingleExecutionLocker()
  let remembered: Args | undefined
  const runLocked = async (args: Args) => {
    locker.lock()
    try {
      await work(...args)
    } finally {
      locker.unlock()
    }
  }
  return async (...args: Args): Promise<void> => {
    if (locker.isLocked) {
      remembered = args
      return
    }
    await runLocked(args)
    if (!remembered) return
    const newest = remembered
    remembered = undefined
    await runLocked(newest)
  }
}

export interface MapLockEvents<Resource> {
  locked: { id: string; resource: Resource }
  unlocked: { id: string; resource: Resource }
  manuallyLocked: { id: string }
  manuallyUnlocked: { id: string }
}

/** Allows one task per key. `mapLock` keeps the order in which the keys were locked. */
export class MapResourceLock<Resource = null> {
  mapLock = new Map<string, Resource>()
  events = new BaseAppEvent<MapLockEvents<Resource>>()

  /** Returns null if the key is locked. The key is unlocked before the caller gets the result. */
  run<T>(id: string, resource: Resource, work: () => Promise<T>): Promise<T> | null {
    if (this.mapLock.has(id)) return null
    const task = work()
    this.mapLock.set(id, resource)
    this.events.emit('locked', { id, resource })
    return task.finally(() => {
      this.mapLock.delete(id)
      this.events.emit('unlocked', { id, resource })
    })
  }

  isLocked(id: string): boolean {
    return this.mapLock.has(id)
  }

  getLockedResource(id: string): Resource | undefined {
    return this.mapLock.get(id)
  }

  /** Locks a key for several tasks. If the key is already locked, it keeps its position and gets the new resource. */
  lockManually(id: string, resource: Resource): void {
    this.events.emit('manuallyLocked', { id })
    this.mapLock.set(id, resource)
  }

  /** The key is still locked while the event's listeners run. */
  unlockManually(id: string): void {
    this.events.emit('manuallyUnlocked', { id })
    this.mapLock.delete(id)
  }
}

export class SetResourceLock {
  setLock = new Set<string>()

  /** Returns null if the key is locked. */
  run<T>(key: string, work: () => Promise<T>): Promise<T> | null {
    if (this.setLock.has(key)) return null
    const task = work()
    this.setLock.add(key)
    return task.finally(() => this.setLock.delete(key))
  }

  isLocked(key: string): boolean {
    return this.setLock.has(key)
  }
}

/** Limits how many jobs run at once. If the limit is reached, `run` returns null and does not queue the job. */
export function forkJob<T>(makeJob: () => Promise<T>) {
  const running = new Set<Promise<T>>()
  let limit = 1
  const pool = {
    setMaxJob(jobs: number) {
      limit = Math.max(1, jobs)
      return pool
    },
    getActiveJobCount: () => running.size,
    run(): Promise<T> | null {
      if (running.size >= limit) return null
      const job = makeJob()
      running.add(job)
      return job.finally(() => running.delete(job))
    },
  }
  return pool
}
