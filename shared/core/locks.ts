/** Logical locks for one event loop: they refuse a second piece of work, nothing ever waits for them. */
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
 * Collapses a burst of calls to the first and the newest: calls during a run only leave their arguments
 * behind, and the run that ends takes up the newest of them once.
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

/** One piece of work per key. The order of `mapLock` is the order in which the keys were taken. */
export class MapResourceLock<Resource = null> {
  mapLock = new Map<string, Resource>()
  events = new BaseAppEvent<MapLockEvents<Resource>>()

  /** Null when the key is held. The key is free again before the caller sees the outcome. */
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

  /** Holds a key across several pieces of work. A key already held keeps its place and gets the new resource. */
  lockManually(id: string, resource: Resource): void {
    this.events.emit('manuallyLocked', { id })
    this.mapLock.set(id, resource)
  }

  /** Its listeners still see the key held. */
  unlockManually(id: string): void {
    this.events.emit('manuallyUnlocked', { id })
    this.mapLock.delete(id)
  }
}

export class SetResourceLock {
  setLock = new Set<string>()

  /** Null when the key is held. */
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

/** Runs at most `limit` jobs at once. A full pool refuses with null, it never queues. */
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
