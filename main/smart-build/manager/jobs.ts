/**
 * Runs one job at a time; others wait in the order in which they were added. Each job has its own object, so that
 * nothing that the tool of a cancelled job still does can affect a newer job of the same build.
 */
import { MapResourceLock } from '../../../shared/core/locks.ts'
import { smartBuildLog } from '../log.ts'

export type Todo = 'download' | 'verify' | 'repair' | 'purge'

export interface Job {
  /** The control's id, or a name for work without a control. */
  readonly key: string
  /** True if the job had to wait. Much may have changed since it was requested. */
  readonly hasWaited: boolean
  /** Aborts when the job is cancelled. */
  readonly signal: AbortSignal
}

interface RunningJob extends Job {
  readonly stopper: AbortController
}

interface JobOptions {
  works: Record<Todo, (job: Job) => Promise<unknown>>
  /** False if there is nothing left to work on. */
  canStart(key: string, todo: Todo): boolean
  /** Another change of the control, such as a renaming, which has to end before the job begins. */
  changeOf(key: string): Promise<unknown> | undefined
  /** Called after every change, also of waiting jobs. */
  onChange(key: string): void
  /** Releases the locks that the job still holds. */
  onEnd(job: Job): void
  onIdle(): void
}

export type Jobs = ReturnType<typeof makeJobs>

export function makeJobs({ works, canStart, changeOf, onChange, onEnd, onIdle }: JobOptions) {
  const progressMap = new MapResourceLock<RunningJob>()
  const queueMap = new MapResourceLock<{ todo: Todo }>()

  function begin(key: string, hasWaited: boolean): RunningJob {
    const stopper = new AbortController()
    const job = { key, hasWaited, stopper, signal: stopper.signal }
    progressMap.lockManually(key, job)
    return job
  }

  function start(key: string, todo: Todo, hasWaited: boolean): boolean {
    if (!canStart(key, todo)) return false
    void work(begin(key, hasWaited), todo)
    return true
  }

  async function work(job: RunningJob, todo: Todo): Promise<void> {
    try {
      const change = changeOf(job.key)
      if (change) await change
      if (!job.signal.aborted) await works[todo](job)
    } catch (error) {
      smartBuildLog.error(todo, { error, controlId: job.key })
    }
    end(job)
  }

  /** Does nothing if the job has already ended, for example because it was cancelled. */
  function end(job: RunningJob): void {
    if (progressMap.getLockedResource(job.key) !== job) return
    onEnd(job)
    progressMap.unlockManually(job.key)
    onChange(job.key)
    if (!startNext()) onIdle()
  }

  function startNext(): boolean {
    for (const [key, { todo }] of queueMap.mapLock) {
      queueMap.unlockManually(key)
      onChange(key)
      if (start(key, todo, true)) return true
    }
    return false
  }

  const isBusy = () => progressMap.mapLock.size > 0

  return {
    progressMap,
    queueMap,
    isBusy,
    /** True while the key's job runs or waits. */
    has: (key: string): boolean => progressMap.isLocked(key) || queueMap.isLocked(key),
    /**
     * For work that must not overlap with any job. Jobs that are added in the meantime wait for it. Null if a job is
     * already running.
     */
    runAlone<T>(key: string, alone: () => Promise<T>): Promise<T> | null {
      if (isBusy()) return null
      const job = begin(key, false)
      return alone().finally(() => end(job))
    },
    /** Replaces a waiting job with the same key, but keeps its place in the queue. */
    add(key: string, todo: Todo): void {
      if (isBusy()) queueMap.lockManually(key, { todo })
      else start(key, todo, false)
      onChange(key)
    },
    /** Cancels the key's job, whether it is waiting or running, and starts the next one. */
    takeOut(key: string): void {
      if (queueMap.isLocked(key)) {
        queueMap.unlockManually(key)
        onChange(key)
      }
      const job = progressMap.getLockedResource(key)
      if (!job) return
      job.stopper.abort()
      end(job)
    },
    /** Call this before the hub ends. Starts no further jobs, and leaves every control as it is. */
    stopAll(): void {
      queueMap.mapLock.clear()
      for (const job of progressMap.mapLock.values()) job.stopper.abort()
    },
  }
}
