/** What the updates of all platforms share: the state, its events and the reporting of errors. */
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
  /** Logs the error, sends it to the pages and returns it. */
  report(scope: string, error: SelfUpdaterError): SelfUpdaterError
}

/**
 * The part of an update that depends on the platform. Each function is called only in a state that allows it, and sets
 * the next state itself.
 */
export interface PlatformFlow {
  check(): Promise<LatestManifestResult | SelfUpdaterError>
  /** `onCancellable` gets the function that cancels the download. */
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
