import { boolean, nullable, oneOf, optional, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { DevkitAddressCodec } from '../installer.ts'

/** The addresses of one devkit, as the vendor's tool tells them. */
const XBConnectInfoCodec = record({ host: text, system: text, title: text })
export type XBConnectInfo = TypeOf<typeof XBConnectInfoCodec>

export interface XBDiagInfoResult {
  osVersion: string
  friendlyRecoveryEdition: string
  consoleType: string
}

/** A devkit on the member's list. Its address is its key. */
export const XboxDeviceCodec = record({
  address: text,
  deviceName: nullable(text),
  /** Null until the devkit has told. */
  consoleType: nullable(oneOf('xsx', 'xboxonegdk')),
  alias: optional(XBConnectInfoCodec),
})
export type XboxDevice = TypeOf<typeof XboxDeviceCodec>

/** It may name a devkit that is not on the list. */
export const DefaultXboxCodec = nullable(record({ address: text }))
export type DefaultXbox = TypeOf<typeof DefaultXboxCodec>

/** An app on a devkit. A package with several apps gives one record for each. */
export const XBAppPackageCodec = record({
  packageFullName: text,
  packageFamilyName: text,
  applicationId: text,
})
export type XBAppPackage = TypeOf<typeof XBAppPackageCodec>

/** How a devkit stands to a build. */
export interface XBAppQueryState {
  running: boolean
  /** The build is older than what the devkit holds. */
  versionLower: boolean
  /** What the devkit holds. */
  packageFullName: string
}

export interface XBAppTerminateOutcome {
  t: 'terminate-success' | 'terminate-param-invalid'
}

/** The page asks for the build's state on the devkit just before, and sends it along. */
export const XboxInstallCommandCodec = record({
  appDirectory: text,
  deviceAddress: DevkitAddressCodec,
  /** Then the devkit's package goes first. */
  versionLower: boolean,
  packageFullName: text,
  /** Comes back with what is told of the install. */
  launchArgument: optional(text),
  /** What the member calls the build. It comes back, too. */
  deploymentName: optional(text),
})
export type XboxInstallCommand = TypeOf<typeof XboxInstallCommandCodec>

export const XboxInstallCommandHelper = {
  equal: (one: XboxInstallCommand, other: XboxInstallCommand): boolean =>
    one.appDirectory === other.appDirectory && one.deviceAddress === other.deviceAddress,
}

interface XBAppInstallPercentage {
  t: 'install-percentage'
  /** How much of what the game needs to start has arrived. */
  percentageLaunch: number
  percentagePackage: number
}

/** The install goes on, but the tool has given up on something. */
export interface XBAppInstallFailure {
  t: 'streaming-failed' | 'package-not-found'
}

/** What a line of the install tool means. */
export type XBAppInstallLine =
  | XBAppInstallPercentage
  | XBAppInstallFailure
  | { t: 'streaming-success' | 'package-lower-version' | 'not-forward-compatible' }

/** How far the running install is. */
export interface XboxInstallRunnerStatus extends Omit<
  XboxInstallCommand,
  'launchArgument' | 'deploymentName'
> {
  status: XBAppInstallPercentage
}

/** What is told of an install stands beside the fields of its command. */
export type XboxInstallTold<Body> = XboxInstallCommand & { body: Body }
