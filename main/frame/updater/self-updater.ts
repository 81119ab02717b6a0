/** The only updater of the hub itself. Its state prevents checks and downloads from overlapping. */
import type { Result } from '../../../shared/core/result.ts'
import type { UpdateState } from '../../../shared/frame/updater/channels.ts'
import { QuitAndUpdateError } from '../../../shared/frame/updater/errors.ts'
import type { SelfUpdaterError } from '../../../shared/frame/updater/errors.ts'
import { LatestManifestAvailable } from '../../../shared/frame/updater/manifest.ts'
import type {
  DetectionMode,
  LatestManifest,
  LatestManifestResult,
} from '../../../shared/frame/updater/manifest.ts'
import type { PlatformFlow, UpdaterCore } from './core.ts'
import type { LastAttempt } from './last-attempt.ts'

/** A call at the wrong moment does nothing and resolves to null. */
export interface SelfUpdaterWrapper extends Pick<UpdaterCore, 'events'> {
  getState(): UpdateState
  fetchLatestManifest(): Promise<Result<SelfUpdaterError, LatestManifest>>
  checkForUpdate(): Promise<LatestManifestResult | SelfUpdaterError>
  downloadUpdate(): Promise<SelfUpdaterError | null>
  cancelUpdate(): void
  /** Also resolves to null when the member decides to let the hub finish its work. */
  quitAndInstall(): Promise<SelfUpdaterError | null>
  /** Restarts the hub, for example after a failed update, unless the member decides to let it finish its work. */
  relaunchApp(): Promise<void>
}

interface SelfUpdaterOptions extends Pick<SelfUpdaterWrapper, 'fetchLatestManifest' | 'relaunchApp'> {
  core: UpdaterCore
  flow: PlatformFlow
  mode: DetectionMode
  /** Asks the member if ending the hub would interrupt something. */
  mayQuit(): Promise<boolean>
  lastAttempt: LastAttempt
}

export function makeSelfUpdaterWrapper(options: SelfUpdaterOptions): SelfUpdaterWrapper {
  const { core, flow, mode, mayQuit, lastAttempt, fetchLatestManifest, relaunchApp } = options
  let cancel: (() => void) | null = null
  let hasTried = false

  async function install(): Promise<SelfUpdaterError | null> {
    const { state } = core
    if (state.kind !== 'UPDATE_DOWNLOADED') return flow.quitAndInstall()
    if (!(await mayQuit())) return null
    const { checksum, fileName } = state.manifestResult[0]
    // An installer that changes nothing would otherwise end the hub at every start, and the member could never use it.
    if (!hasTried && (await lastAttempt.take()) === checksum.hex) {
      const exception = 'The installer has already run, but did not update the hub'
      return core.report('quitAndInstall', QuitAndUpdateError.make({ installerPath: fileName, exception }))
    }
    // On macOS the hub keeps running for a while, and the member may ask again.
    hasTried = true
    await lastAttempt.keep(checksum.hex)
    const failure = await flow.quitAndInstall()
    if (failure) await lastAttempt.take()
    return failure
  }
  let installing: ReturnType<typeof install> | null = null

  return {
    events: core.events,
    getState: () => core.state,
    fetchLatestManifest,
    relaunchApp,
    async checkForUpdate() {
      const { kind } = core.state
      if (kind !== 'IDLE' && kind !== 'UPDATE_NOT_AVAILABLE') return null
      core.setState({ kind: 'CHECKING_FOR_UPDATE' })
      return flow.check()
    },
    async downloadUpdate() {
      const offer = core.state.kind === 'IDLE' ? core.state.manifestResult : null
      if (!offer || offer[0] === null) return null
      // An older version would bring back its old faults.
      if (!LatestManifestAvailable.updateIsAvailable(mode, offer[1])) return null
      core.setState({ kind: 'DOWNLOADING_UPDATE', manifestResult: offer })
      try {
        return await flow.download(offer, (cancelThis) => (cancel = cancelThis))
      } finally {
        cancel = null
      }
    },
    cancelUpdate() {
      cancel?.()
      cancel = null
    },
    /** A second click must not start a second installer, so it shares the running call. */
    quitAndInstall: () =>
      (installing ??= install().finally(() => {
        installing = null
      })),
  }
}
