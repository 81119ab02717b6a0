/** What the updates of every platform share: the state, its changes and the way errors go out. */
import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { SelfUpdateDownloadProgress, UpdateState } from '../../../shared/frame/updater/channels.ts'
import type { SelfUpdaterError } from '../../../shared/frame/updater/errors.ts'
import type { AvailableManifest, LatestManifestResult } from '../../../shared/frame/updater/manifest.ts'
import { fileLoggerMain } from '../logs/logs.ts'

export interface UpdaterCore {
  readonly events: BaseAppEvent<{
    stateChange: UpdateState
    downloadProgress: SelfUpdateDownloadProgress
    error: SelfUpdaterError
  }>
  readonly state: UpdateState
  setState(state: UpdateState): void
  /** Logs the error, tells the pages and gives it back. */
  report(scope: string, error: SelfUpdaterError): SelfUpdaterError
}

/** What one platform does. It is asked only in a state that allows it, and leads to the next state itself. */
export interface PlatformFlow {
  check(): Promise<LatestManifestResult | SelfUpdaterError>
  /** `onCancellable` gets the function that ends the download early. */
  download(
    offer: AvailableManifest,
    onCancellable: (cancel: () => void) => void,
  ): Promise<SelfUpdaterError | null>
  quitAndInstall(): Promise<SelfUpdaterError | null>
}

export function makeUpdaterCore(): UpdaterCore {
  const events: UpdaterCore['events'] = new BaseAppEvent()
  let state: UpdateState = { kind: 'IDLE', manifestResult: null }
  return {
    events,
    get state() {
      return state
    },
    setState(next) {
      state = next
      events.emit('stateChange', next)
    },
    report(scope, error) {
      fileLoggerMain({ scope, type: 'error', message: { error } })
      events.emit('error', error)
      return error
    },
  }
}
