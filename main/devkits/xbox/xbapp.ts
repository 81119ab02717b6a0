/** The operations of xbapp, which manages the apps on a devkit. */
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, isRight, left, mapLeft, mapRight, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { DotSeparatedVersion } from '../../../shared/core/version.ts'
import {
  XBAppListUnknownError,
  XBAppQueryAmbigousManifestError,
  XBAppQueryFindManifestError,
  XBAppQueryMissingManifestError,
  XBAppQueryUnknownError,
  XBAppTerminateUnknownError,
} from '../../../shared/devkits/xbox/errors.ts'
import type {
  XBAppPackage,
  XBAppQueryState,
  XBAppTerminateOutcome,
} from '../../../shared/devkits/xbox/records.ts'
import { askTool, tellTool } from '../tools/run-tool.ts'
import type { ToolOptions } from '../tools/run-tool.ts'
import { findManifestInAppDir } from './appx-manifest.ts'
import type { XBAppManifestApplication } from './appx-manifest.ts'
import { gameDkBinPath } from './game-dk.ts'
import { getAumid, parseList, parseOutcome, parseQuery } from './xbapp-output.ts'

interface BuildOnDevkit {
  deviceAddress: string
  appDirectory: string
  /** The result of `list` for the devkit. */
  appsList: readonly XBAppPackage[]
}

/** Finds the manifest's app on the devkit, in any version. */
export function findApp(
  { identityName }: XBAppManifestApplication,
  apps: readonly XBAppPackage[],
): Result<ErrorRecord<'XBAppQueryMissingManifestError' | 'XBAppQueryAmbigousManifestError'>, XBAppPackage> {
  const [app, ...others] = apps.filter(({ packageFamilyName }) =>
    packageFamilyName.startsWith(`${identityName}_`),
  )
  if (!app) return left(XBAppQueryMissingManifestError.make(null))
  return others.length === 0 ? right(app) : left(XBAppQueryAmbigousManifestError.make(null))
}

/** The full name of a package looks like "Comet_1.4.0.0_x64__8wekyb3d8bbwe". */
export function isOlder({ identityVersion }: XBAppManifestApplication, packageFullName: string): boolean {
  const [, installedVersion] = packageFullName.split('_')
  if (installedVersion === undefined) return false
  const order = DotSeparatedVersion.compare(identityVersion, installedVersion)
  return isRight(order) && order.right.lower
}

export function makeXBApp(gamedkDir: string, options: ToolOptions) {
  const tool = gameDkBinPath(gamedkDir, 'xbapp.exe')
  const ask = (deviceAddress: string, ...args: string[]) =>
    askTool(tool, ['/X', deviceAddress, ...args], options)

  return {
    async list({ deviceAddress }: { deviceAddress: string }) {
      const end = await ask(deviceAddress, 'list')
      const apps: Result<unknown, XBAppPackage[]> = isLeft(end) ? end : parseList(end.right.stdout)
      return mapLeft(apps, XBAppListUnknownError.make)
    },

    async query({ deviceAddress, appDirectory, appsList }: BuildOnDevkit) {
      const manifest = await findManifestInAppDir(appDirectory)
      if (isLeft(manifest)) return left(XBAppQueryFindManifestError.make(null))
      if (!manifest.right) return left(XBAppQueryMissingManifestError.make(null))
      const app = findApp(manifest.right, appsList)
      if (isLeft(app)) return app
      const { packageFullName } = app.right
      const versionLower = isOlder(manifest.right, packageFullName)
      const end = await ask(deviceAddress, 'query', getAumid(app.right))
      return mapRight(
        mapLeft(end, () => XBAppQueryUnknownError.make(null)),
        ({ stdout }): XBAppQueryState => ({ running: parseQuery(stdout), versionLower, packageFullName }),
      )
    },

    async terminate({ deviceAddress, packageFullName }: { deviceAddress: string; packageFullName: string }) {
      const end = await tellTool(tool, ['/X', deviceAddress, 'terminate', packageFullName], options)
      if (isLeft(end)) return left(XBAppTerminateUnknownError.make(end.left))
      const outcome = parseOutcome(end.right.stdout)
      if (outcome === null) return left(XBAppTerminateUnknownError.make(end.right.stdout))
      return right<XBAppTerminateOutcome>({ t: `terminate-${outcome}` })
    },
  }
}
