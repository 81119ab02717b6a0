import { boolean, nullable, oneOf, optional, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { DevkitAddressCodec } from '../installer.ts'

/** The addresses of a devkit, as reported by the vendor's tool. */
const XBConnectInfoCodec = record({ host: text, system: text, title: text })
export type XBConnectInfo = TypeOf<typeof XBConnectInfoCodec>

export interface XBDiagInfoResult {
  osVersion: string
  friendlyRecoveryEdition: string
  consoleType: string
}

/** A devkit on the member's list, identified by its address. */
export const XboxDeviceCodec = record({
  address: text,
  deviceName: nullable(text),
  /** Null until the devkit has reported its type. */
  consoleType: nullable(oneOf('xsx', 'xboxonegdk')),
  alias: optional(XBConnectInfoCodec),
})
export type XboxDevice = TypeOf<typeof XboxDeviceCodec>

/** The default devkit. It doesn't have to be on the member's list. */
export const DefaultXboxCodec = nullable(record({ address: text }))
export type DefaultXbox = TypeOf<typeof DefaultXboxCodec>

/** An app on a devkit. A package with several apps has one record per app. */
export const XBAppPackageCodec = record({
  packageFullName: text,
  packageFamilyName: text,
  applicationId: text,
})
export type XBAppPackage = TypeOf<typeof XBAppPackageCodec>

/** The state of a build on a devkit. */
export interface XBAppQueryState {
  running: boolean
  /** The build is older than the installed one. */
  versionLower: boolean
  /** The installed package. */
  packageFullName: string
}

export interface XBAppTerminateOutcome {
  t: 'terminate-success' | 'terminate-param-invalid'
}

/**
 * Before an install, the page queries the state of the devkit. `versionLower` and `packageFullName` come from that
 * query.
 */
export const XboxInstallCommandCodec = record({
  appDirectory: text,
  deviceAddress: DevkitAddressCodec,
  /** If true, the installed package is removed first. */
  versionLower: boolean,
  packageFullName: text,
  /** Returned unchanged in messages. */
  launchArgument: optional(text),
  /** The name of the build as shown to the member. Returned unchanged in messages. */
  deploymentName: optional(text),
})
export type XboxInstallCommand = TypeOf<typeof XboxInstallCommandCodec>

export const XboxInstallCommandHelper = {
  equal: (one: XboxInstallCommand, other: XboxInstallCommand): boolean =>
    one.appDirectory === other.appDirectory && one.deviceAddress === other.deviceAddress,
}

interface XBAppInstallPercentage {
  t: 'install-percentage'
  /** How much has arrived of the part that the game needs to start. */
  percentageLaunch: number
  percentagePackage: number
}

/** The tool reported a failure, but the install continues. */
export interface XBAppInstallFailure {
  t: 'streaming-failed' | 'package-not-found'
}

/** The parsed lines of the install tool's output. */
export type XBAppInstallLine =
  | XBAppInstallPercentage
  | XBAppInstallFailure
  | { t: 'streaming-success' | 'package-lower-version' | 'not-forward-compatible' }

/** The progress of the running install. */
export interface XboxInstallRunnerStatus extends Omit<
  XboxInstallCommand,
  'launchArgument' | 'deploymentName'
> {
  status: XBAppInstallPercentage
}

/** A message about an install. It contains the fields of the command and a `body`. */
export type XboxInstallTold<Body> = XboxInstallCommand & { body: Body }
