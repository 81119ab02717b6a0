/** The one updater of the hub itself. Its state keeps checks and downloads apart. */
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

/** Null answers mean that the request came at the wrong moment. */
export interface SelfUpdaterWrapper extends Pick<UpdaterCore, 'events'> {
  getState(): UpdateState
  fetchLatestManifest(): Promise<Result<SelfUpdaterError, LatestManifest>>
  checkForUpdate(): Promise<LatestManifestResult | SelfUpdaterError>
  downloadUpdate(): Promise<SelfUpdaterError | null>
  cancelUpdate(): void
  /** Null also when the member would rather let the hub finish its work. */
  quitAndInstall(): Promise<SelfUpdaterError | null>
  /** Starts the hub again, as after a failed update. */
  relaunchApp(): Promise<void>
}

interface SelfUpdaterOptions extends Pick<SelfUpdaterWrapper, 'fetchLatestManifest' | 'relaunchApp'> {
  core: UpdaterCore
  flow: PlatformFlow
  mode: DetectionMode
  /** Asks the member when the end of the hub would interrupt something. */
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
    // An installer that changes nothing would otherwise end every start of the hub, and the member would never get in.
    if (!hasTried && (await lastAttempt.take()) === checksum.hex) {
      const exception = 'It has run before, and has not replaced this hub'
      return core.report('quitAndInstall', QuitAndUpdateError.make({ installerPath: fileName, exception }))
    }
    // On macOS the hub stays for a while, and the member may ask again.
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
      // An old version comes with its old faults.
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
    /** A second click must not start a second installer. */
    quitAndInstall: () =>
      (installing ??= install().finally(() => {
        installing = null
      })),
  }
}
