import type { Unsubscribe } from '../../../shared/core/events.ts'
import { UploadStageNames } from './upload-records.ts'
import type { UploadFailure, UploadState, UploadTools } from './upload-records.ts'

/** One upload, for a card or dialog to show. It runs whether or not it is shown. */
export interface UploadTask {
  read(): UploadState
  subscribe(listener: () => void): Unsubscribe
  cancel(): void
  /** Null when the build has arrived. Resolves after everything else was taken back. */
  ended: Promise<UploadFailure | null>
  /** Called by a dialog that will show how the upload ends. Returns a function to call when the dialog goes. */
  watch(): Unsubscribe
  /** Called when the member closes the dialog with the failure that is shown now. */
  confirm(): void
  /**
   * Resolves once no dialog shows the upload. False if the dialog went away before the member has closed the failure.
   */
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

/** Starts the upload at once. */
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
