/** The PS5's SDK: where its tools are, and how they are called for installs and launches. */
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { ProsperoCheckError } from '../../../shared/devkits/ps5/channels.ts'
import {
  ProsperoPubCmdImageInfoUnknownError,
  PS5FindPkgErrors,
  PS5InstallUnknownError,
  PS5LaunchExits,
} from '../../../shared/devkits/ps5/errors.ts'
import { findPkgFilePathsinAppDir } from '../playstation/find-pkg.ts'
import { makeImageReader } from '../playstation/image-info.ts'
import type { ConsoleSDK } from '../playstation/sdk.ts'
import { findTools, lookForTools } from '../playstation/sdk-tools.ts'
import type { ToolOptions } from '../tools/run-tool.ts'

/** The folder, once it is known to hold all tools. */
export async function checkProspero(sdkDir: string): Promise<Result<ProsperoCheckError | null, string>> {
  if (sdkDir === '') return left(null)
  const tools = findTools(sdkDir, 'Prospero')
  const [prosperoSDK, prosperoCtrl, prosperoRun, prosperoPub] = await lookForTools(sdkDir, tools)
  const isComplete = prosperoSDK && prosperoCtrl && prosperoRun && prosperoPub
  return isComplete ? right(sdkDir) : left({ prosperoSDK, prosperoCtrl, prosperoRun, prosperoPub })
}

export const findPS5Package = (appDirectory: string) =>
  findPkgFilePathsinAppDir(appDirectory, PS5FindPkgErrors)

/** Names a devkit to all of the PS5's tools. */
export const on = (hostName: string): string => `/target:${hostName}`

/** The options are those of the tool that reads packages. */
export function makeProsperoSDK(sdkDir: string, options: ToolOptions = {}) {
  const tools = findTools(sdkDir, 'Prospero')
  return {
    console: 'PS5',
    tools,
    findPackage: findPS5Package,
    imageInfo: makeImageReader(
      tools.pubCmd,
      { version: ['Content Version:'], firstVersionCounts: false },
      ProsperoPubCmdImageInfoUnknownError,
      options,
    ),
    install: (hostName, file) => ['package', 'install', file, on(hostName)],
    uninstall: (hostName, titleId) => ['package', 'uninstall', titleId, on(hostName)],
    stopGame: (hostName, titleId) => [on(hostName), 'application', 'kill', titleId],
    stopsOnAnyDevkit: true,
    runOn: on,
    installError: PS5InstallUnknownError,
    describeLog: (prosperoLog) => ({ prosperoLog }),
    launchExits: PS5LaunchExits,
  } satisfies ConsoleSDK
}
