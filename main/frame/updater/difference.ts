import gt from 'semver/functions/gt.js'
import valid from 'semver/functions/valid.js'

import type { AppVars } from '../../../shared/frame/app-vars.ts'
import type { LatestManifest, LatestManifestDifference } from '../../../shared/frame/updater/manifest.ts'

type Offer = Pick<LatestManifest, 'version' | 'buildConfiguration'>

/** False for versions that cannot be compared, so that they offer no update. */
const isGreater = (version: string, than: string): boolean =>
  valid(version) !== null && valid(than) !== null && gt(version, than)

export function compareWithRunning(
  { version, buildConfiguration }: Offer,
  { vars }: AppVars,
): LatestManifestDifference {
  const currentVersion = vars.APP_VERSION
  const runningNumber = vars.COMPLEX_LATEST_MANIFEST_BUILD_CONFIG?.buildConfiguration?.number
  return {
    currentVersion,
    latestGreaterThanCurrent: isGreater(version, currentVersion),
    differentLatestAvailable: version !== currentVersion,
    differentBuildConfigurationNumber: (buildConfiguration?.number || null) !== (runningNumber || null),
  }
}
