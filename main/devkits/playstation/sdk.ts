/** What differs between the two consoles for installs and launches. */
import type { ErrorKind, ErrorRecord } from '../../../shared/core/errors.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { LaunchExits } from '../../../shared/devkits/playstation/launcher.ts'
import type { Package } from '../../../shared/devkits/playstation/records.ts'
import type { SDKTools } from './sdk-tools.ts'

export interface ConsoleSDK {
  console: 'PS4' | 'PS5'
  tools: SDKTools
  findPackage(appDirectory: string): Promise<Result<ErrorRecord, string>>
  imageInfo(file: string): Promise<Result<ErrorRecord, Package>>

  // The arguments of `ctrl`.
  install(hostName: string, file: string): string[]
  uninstall(hostName: string, titleId: string): string[]
  /** Stops a game that `run` has started on this devkit. */
  stopGame(hostName: string, titleId: string): string[]
  /** False if `stopGame` always stops the game on the default devkit. */
  stopsOnAnyDevkit: boolean

  /** Names the devkit for `run`. */
  runOn(hostName: string): string
  installError: ErrorKind<string, unknown>
  /** Further fields of the error of a failed install. */
  describeLog?(errorOutput: string): object
  launchExits: LaunchExits
}
