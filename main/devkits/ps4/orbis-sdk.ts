/** The PS4's SDK: where its tools are, and how they are called for installs and launches. */
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { OrbisCheckError } from '../../../shared/devkits/ps4/channels.ts'
import {
  OrbisPubCmdImageInfoUnknownError,
  PS4FindPkgErrors,
  PS4InstallUnknownError,
  PS4LaunchExits,
} from '../../../shared/devkits/ps4/errors.ts'
import { findPkgFilePathsinAppDir } from '../playstation/find-pkg.ts'
import { makeImageReader } from '../playstation/image-info.ts'
import type { ConsoleSDK } from '../playstation/sdk.ts'
import { findTools, lookForTools } from '../playstation/sdk-tools.ts'
import type { ToolOptions } from '../tools/run-tool.ts'

/** Returns the folder if it contains all tools. */
export async function checkOrbis(sdkDir: string): Promise<Result<OrbisCheckError | null, string>> {
  if (sdkDir === '') return left(null)
  const [orbisSDK, orbisCtrl, orbisRun, orbisPub] = await lookForTools(sdkDir, findTools(sdkDir, 'Orbis'))
  const isComplete = orbisSDK && orbisCtrl && orbisRun && orbisPub
  return isComplete ? right(sdkDir) : left({ orbisSDK, orbisCtrl, orbisRun, orbisPub })
}

export const findPS4Package = (appDirectory: string) =>
  findPkgFilePathsinAppDir(appDirectory, PS4FindPkgErrors)

/** `options` are for the tool that reads packages. */
export function makeOrbisSDK(sdkDir: string, options: ToolOptions = {}) {
  const tools = findTools(sdkDir, 'Orbis')
  return {
    console: 'PS4',
    tools,
    findPackage: findPS4Package,
    imageInfo: makeImageReader(
      tools.pubCmd,
      { version: ['Master Version:', 'Application Version(APP_VER):'], firstVersionCounts: true },
      OrbisPubCmdImageInfoUnknownError,
      options,
    ),
    install: (hostName, file) => ['pkg-install', file, hostName],
    uninstall: (hostName, titleId) => ['pkg-uninstall', titleId, hostName],
    // The tool takes no address. It stops the game that runs on the default devkit.
    stopGame: () => ['pkill'],
    stopsOnAnyDevkit: false,
    runOn: (hostName) => `/t:${hostName}`,
    installError: PS4InstallUnknownError,
    launchExits: PS4LaunchExits,
  } satisfies ConsoleSDK
}
