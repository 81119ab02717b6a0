/** Updates on macOS: the platform's updater does the work, and its events set the hub's own update state. */
import type { AppVars } from '../../../shared/frame/app-vars.ts'
import { CheckUpdateNetworkError, CheckUpdateUnknownError } from '../../../shared/frame/updater/errors.ts'
import type { AvailableManifest } from '../../../shared/frame/updater/manifest.ts'
import { fileLoggerMain } from '../logs/logs.ts'
import type { PlatformFlow, UpdaterCore } from './core.ts'
import { describeThrown } from './describe-thrown.ts'
import { compareWithRunning } from './difference.ts'
import type { LoadMacUpdater, MacUpdateInfo, MacUpdater } from './mac-updater.ts'

interface MacFlowOptions {
  core: UpdaterCore
  appVars: AppVars
  selfUpdateUrl: string
  loadMacUpdater: LoadMacUpdater
}

/**
 * The feed lists the disk image first, and then the archive that an update installs. Without the archive there is no
 * update.
 */
export function createManifestMac(
  { version, files }: MacUpdateInfo,
  appVars: AppVars,
): AvailableManifest | [null] {
  const archive = files[1]
  if (!archive) return [null]
  const hex = Buffer.from(archive.sha512, 'base64').toString('hex')
  const manifest = {
    arch: 'universal',
    platform: 'darwin',
    version,
    fileName: archive.url,
    checksum: { alg: 'sha512', hex },
  }
  return [manifest, compareWithRunning(manifest, appVars)]
}

const isOffer = (result: AvailableManifest | [null]): result is AvailableManifest => result[0] !== null

export function makeMacFlow({ core, appVars, selfUpdateUrl, loadMacUpdater }: MacFlowOptions): PlatformFlow {
  let updater: MacUpdater | null = null
  let isOffered = false

  /** The feed also names the newest build when that is the running one. In that case there is nothing to download. */
  function showNewest(newest: MacUpdateInfo | null): AvailableManifest | [null] | null {
    const manifestResult = newest && createManifestMac(newest, appVars)
    core.setState(isOffered ? { kind: 'IDLE', manifestResult } : { kind: 'UPDATE_NOT_AVAILABLE' })
    return manifestResult
  }

  async function load(): Promise<MacUpdater> {
    const loaded = await loadMacUpdater(selfUpdateUrl)
    const { events } = loaded
    events.subscribe('available', (updateInfo) => {
      fileLoggerMain({ scope: 'checkForUpdateMac / update-available', message: { updateInfo } })
      isOffered = true
      showNewest(updateInfo)
    })
    events.subscribe('notAvailable', () => {
      isOffered = false
      core.setState({ kind: 'UPDATE_NOT_AVAILABLE' })
    })
    events.subscribe('progress', ({ total, transferred }) =>
      core.events.emit('downloadProgress', { total, transferred }),
    )
    events.subscribe('downloaded', (result) => {
      const manifestResult = createManifestMac(result, appVars)
      const message = { result, manifestResult }
      fileLoggerMain({ scope: 'checkForUpdateMac / update-downloaded', message })
      if (isOffer(manifestResult)) core.setState({ kind: 'UPDATE_DOWNLOADED', manifestResult })
    })
    events.subscribe('error', (error) =>
      core.report('checkForUpdateMac / onError', CheckUpdateUnknownError.make(describeThrown(error))),
    )
    return loaded
  }

  return {
    async check() {
      try {
        updater ??= await load()
        const newest = await updater.check()
        if (!newest) isOffered = false
        return showNewest(newest) ?? CheckUpdateUnknownError.make(null)
      } catch (thrown) {
        const failure = describeThrown(thrown)
        core.report('checkForUpdateMac / checkForUpdates', CheckUpdateUnknownError.make(failure))
        core.setState({ kind: 'IDLE', manifestResult: null })
        return CheckUpdateNetworkError.make(failure)
      }
    },
    async download(offer, onCancellable) {
      const cancellation = new AbortController()
      onCancellable(() => cancellation.abort())
      try {
        await updater?.download(cancellation.signal)
      } catch (error) {
        // The updater's own error event has already informed the pages.
        fileLoggerMain({ scope: 'downloadUpdateMac', type: 'error', message: { error } })
        console.error(error)
        core.setState({ kind: 'IDLE', manifestResult: offer })
      }
      return null
    },
    async quitAndInstall() {
      fileLoggerMain({ scope: 'quitAndInstallMac', message: null })
      updater?.quitAndInstall()
      return null
    },
  }
}
