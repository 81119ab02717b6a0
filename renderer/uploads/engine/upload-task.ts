import type { Unsubscribe } from '../../../shared/core/events.ts'
import { UploadStageNames } from './upload-records.ts'
import type { UploadFailure, UploadState, UploadTools } from './upload-records.ts'

/** One upload, for whoever shows it. It goes on whether or not anybody does. */
export interface UploadTask {
  read(): UploadState
  subscribe(listener: () => void): Unsubscribe
  cancel(): void
  /** Null when the build has arrived. What had to be taken back is gone by then. */
  ended: Promise<UploadFailure | null>
  /** For a dialog that tells how the upload ends, as long as it is there. Returns its stop. */
  watch(): Unsubscribe
  /** The member has closed the dialog with the failure that the task shows now. */
  confirm(): void
  /** Waits until no dialog shows the upload. A page may take the place of one that nobody has read yet. */
  wasRead(): Promise<boolean>
}

const FIRST: UploadState = {
  stage: UploadStageNames._1_buildCreation,
  progress: null,
  trackId: null,
  isRunning: true,
  areSent: false,
  isCancelled: false,
  failure: null,
}

/** Begins at once. */
export function startUploadTask(
  trackId: string | null,
  run: (tools: Pick<UploadTools, 'signal' | 'change'>) => Promise<UploadFailure | null>,
): UploadTask {
  let state = { ...FIRST, trackId }
  let watchers = 0
  let confirmed: UploadFailure | null = null
  const unwatched = new Set<() => void>()
  const stopper = new AbortController()
  const listeners = new Set<() => void>()

  function change(next: Partial<UploadState>) {
    state = { ...state, ...next }
    for (const listener of listeners) listener()
  }
  async function runToEnd() {
    const failure = await run({ signal: stopper.signal, change })
    change({ isRunning: false, failure, ...(!failure && { stage: UploadStageNames._5_done }) })
    return failure
  }

  return {
    read: () => state,
    subscribe(listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    cancel() {
      stopper.abort()
      change({ isCancelled: true })
    },
    ended: runToEnd(),
    watch() {
      watchers++
      return () => {
        watchers--
        if (watchers === 0) for (const resolve of unwatched) resolve()
      }
    },
    confirm() {
      confirmed = state.failure
    },
    async wasRead() {
      if (watchers > 0) await new Promise<void>((resolve) => unwatched.add(resolve))
      return confirmed !== null && confirmed === state.failure
    },
  }
}
