/**
 * The installer does one job at a time; others wait in the order in which they came. A job is a value of its own:
 * once it was taken back, nothing that its tool still does can touch a newer job of the same build.
 */
import { MapResourceLock } from '../../../shared/core/locks.ts'
import { smartBuildLog } from '../log.ts'

export type Todo = 'download' | 'verify' | 'repair' | 'purge'

export interface Job {
  /** The control, or a name for work on no control. */
  readonly key: string
  /** It has waited, so much may have changed since it was asked for. */
  readonly hasWaited: boolean
  /** Aborts when the job is taken back. */
  readonly signal: AbortSignal
}

interface RunningJob extends Job {
  readonly stopper: AbortController
}

interface JobOptions {
  works: Record<Todo, (job: Job) => Promise<unknown>>
  /** False when there is nothing left to work on. */
  canStart(key: string, todo: Todo): boolean
  /** What else happens to the control now, and has to end before any work on it. */
  changeOf(key: string): Promise<unknown> | undefined
  /** Called after every change, also of what waits. */
  onChange(key: string): void
  /** Releases what the job still holds. */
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

  /** Only the first end of a job counts. */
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
    /** For work that must meet no job: those asked for meanwhile wait for it. Null when one runs already. */
    runAlone<T>(key: string, alone: () => Promise<T>): Promise<T> | null {
      if (isBusy()) return null
      const job = begin(key, false)
      return alone().finally(() => end(job))
    },
    /** A newer wish for the same key takes the place of the one that waits. */
    add(key: string, todo: Todo): void {
      if (isBusy()) queueMap.lockManually(key, { todo })
      else start(key, todo, false)
      onChange(key)
    },
    /** Ends the key's job here and now, whether it waits or runs, and gives its turn to the next one. */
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
    /** For the end of the hub: nothing new starts, and every control stays as it is. */
    stopAll(): void {
      queueMap.mapLock.clear()
      for (const job of progressMap.mapLock.values()) job.stopper.abort()
    },
  }
}
