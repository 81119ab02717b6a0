/** Updates from the hub's own feed: a manifest, and the installer that the manifest names. */
import { createReadStream } from 'node:fs'

import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { AppVars } from '../../../shared/frame/app-vars.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import { DownloadUpdateInvalidChecksum, QuitAndUpdateError } from '../../../shared/frame/updater/errors.ts'
import type { SelfUpdaterError } from '../../../shared/frame/updater/errors.ts'
import type { LatestManifest, LatestManifestResult } from '../../../shared/frame/updater/manifest.ts'
import { writeFileSafely } from '../../files/write-file.ts'
import { runChecksumFromStream } from '../../processes/checksum.ts'
import { ensureAndAddWritePrivilege } from '../data-folders/write-checks.ts'
import { fileLoggerMain } from '../logs/logs.ts'
import type { PlatformFlow, UpdaterCore } from './core.ts'
import { describeThrown } from './describe-thrown.ts'
import { compareWithRunning } from './difference.ts'
import { downloadUpdateBinary } from './download.ts'
import { fetchLatestManifest } from './feed.ts'
import type { SelfUpdaterPaths } from './paths.ts'
import { startWindowsInstaller } from './windows-install.ts'

export interface WindowsFlowOptions {
  core: UpdaterCore
  appVars: AppVars
  selfUpdateUrl: string
  paths: SelfUpdaterPaths
  platform: NodePlatform
  env: Record<string, string | undefined>
  clock: Clock
  fetch: typeof globalThis.fetch
  isWindowVisible(): boolean
  /**
   * Prevents the hub from requesting new tokens until the returned function is called, since the new hub would not
   * have them.
   */
  holdRefresh(): Promise<() => void>
  /** Ends the hub, but lets its games keep running. */
  endHub(): Promise<never>
}

/** Weaker digests can be forged. Anybody who can write to the feed could then run programs on every machine. */
const DIGESTS = ['sha256', 'sha384', 'sha512']

/** Feeds have different names for the same system. */
const SYSTEM_NAMES: readonly (readonly [NodePlatform, RegExp])[] = [
  ['win32', /^win/i],
  ['darwin', /^(darwin|mac|os ?x)/i],
  ['linux', /^linux/i],
]

const isForOtherSystem = (platform: string, runsOn: NodePlatform): boolean =>
  SYSTEM_NAMES.some(([system, name]) => system !== runsOn && name.test(platform))

function findFault({ platform, checksum }: LatestManifest, runsOn: NodePlatform): string | null {
  if (isForOtherSystem(platform, runsOn)) return `The offered build is for ${platform}`
  if (!DIGESTS.includes(checksum.alg.toLowerCase())) return `The digest ${checksum.alg} is too weak`
  return null
}

/** A feed without a usable manifest offers no update. Only a feed that cannot be reached is a failure. */
const meansNothingOffered = ({ load }: SelfUpdaterError): boolean =>
  load.sign === 'CheckUpdate4xxError' || load.sign === 'CheckUpdateInvalidLatestManifestError'

export function makeWindowsFlow(options: WindowsFlowOptions): PlatformFlow {
  const { appVars, clock, core, fetch, paths, platform, selfUpdateUrl } = options

  async function keepManifest(manifest: LatestManifest): Promise<void> {
    try {
      await ensureAndAddWritePrivilege([paths.folder], clock)
      await writeFileSafely(paths.latestManifest, JSON.stringify(manifest, null, 2))
    } catch (error) {
      const scope = 'checkForUpdateWin / keepManifest'
      fileLoggerMain({ scope, type: 'error', message: { error } })
    }
  }

  async function findOffer(): Promise<LatestManifestResult | SelfUpdaterError> {
    const manifest = await fetchLatestManifest(selfUpdateUrl, options)
    if (isLeft(manifest)) {
      const scope = 'checkForUpdateWin / fetchLatestManifest'
      fileLoggerMain({ scope, type: 'error', message: { error: manifest.left } })
      return meansNothingOffered(manifest.left) ? [null] : manifest.left
    }
    const fault = findFault(manifest.right, platform)
    if (fault) {
      fileLoggerMain({ scope: 'checkForUpdateWin / findOffer', type: 'error', message: fault })
      return [null]
    }
    await keepManifest(manifest.right)
    return [manifest.right, compareWithRunning(manifest.right, appVars)]
  }

  async function isInstallerWhole({ checksum }: LatestManifest): Promise<boolean> {
    const digest = await runChecksumFromStream(createReadStream(paths.installer), checksum.alg)
    return !isLeft(digest) && digest.right === checksum.hex
  }

  async function fetchInstaller(
    manifest: LatestManifest,
    onCancellable: (cancel: () => void) => void,
  ): Promise<SelfUpdaterError | null> {
    if (await isInstallerWhole(manifest)) return null
    const downloaded = await downloadUpdateBinary({
      selfUpdateUrl,
      fileName: manifest.fileName,
      installerPath: paths.installer,
      fetch,
      clock,
      onCancellable,
      onProgress: (progress) => core.events.emit('downloadProgress', progress),
    })
    if (isLeft(downloaded)) return downloaded.left
    return (await isInstallerWhole(manifest)) ? null : DownloadUpdateInvalidChecksum.make(null)
  }

  async function install(): Promise<SelfUpdaterError | null> {
    if (core.state.kind !== 'UPDATE_DOWNLOADED') return null
    const { manifestResult } = core.state
    const letRefresh = await options.holdRefresh()
    try {
      // The download may be days old, and every program of the member can write to its folder.
      if (!(await isInstallerWhole(manifestResult[0]))) {
        core.setState({ kind: 'IDLE', manifestResult })
        throw new Error('The installer has changed since it was downloaded')
      }
      await startWindowsInstaller({ ...options, isWindowVisible: options.isWindowVisible() })
    } catch (thrown) {
      letRefresh()
      const data = { installerPath: paths.installer, exception: describeThrown(thrown) }
      return core.report('quitAndInstall', QuitAndUpdateError.make(data))
    }
    return options.endHub()
  }

  return {
    async check() {
      const result = await findOffer()
      const hasFailed = result !== null && !Array.isArray(result)
      if (hasFailed) core.report('checkForUpdateWin / eitherManifestResult', result)
      core.setState({ kind: 'IDLE', manifestResult: hasFailed ? null : result })
      return result
    },
    async download(offer, onCancellable) {
      const failure = await fetchInstaller(offer[0], onCancellable)
      if (failure) core.report('downloadUpdateWin', failure)
      core.setState({ kind: failure ? 'IDLE' : 'UPDATE_DOWNLOADED', manifestResult: offer })
      return failure
    },
    quitAndInstall: install,
  }
}
