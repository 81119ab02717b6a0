import { boolean, nameOf, nothing, nullable, number, optional, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import { DevkitAddressCodec, InstallationAutomationCodec } from '../installer.ts'

/** The content of the file that stores which SDK the member has chosen. */
export const AndroidSDKDirCodec = record({ path: text })

/** Which parts of an unusable SDK were found. `addAndroidSDKDir` is always null. */
export const AndroidSDKCheckErrorCodec = record({
  androidSDK: boolean,
  adb: boolean,
  addAndroidSDKDir: nothing,
})
export type AndroidSDKCheckError = TypeOf<typeof AndroidSDKCheckErrorCodec>

export const ADBDevicesStatus = Enum('device', 'offline', 'unauthorized')

export const ADBDevicesDetailedCodec = record({
  serialNumber: text,
  status: nameOf(ADBDevicesStatus),
  product: text,
  model: text,
  device: text,
  transportId: text,
})
export type ADBDevicesDetailed = TypeOf<typeof ADBDevicesDetailedCodec>

/** Sizes are in bytes, or null if the device doesn't report them. */
export const ADBShellInformationDeviceCodec = record({
  totalSizeStorage: nullable(number),
  freeSizeStorage: nullable(number),
  architecture: text,
  androidVersion: text,
  apiLevelSDK: text,
  serialNumber: text,
})
export type ADBShellInformationDevice = TypeOf<typeof ADBShellInformationDeviceCodec>

export const AndroidInstallCommandCodec = record({
  serialNumber: DevkitAddressCodec,
  appDirectory: text,
  additionalData: record({ gameName: text, channelId: optional(text), buildId: optional(text) }),
  /** Returned unchanged in messages. An Android install never launches the game. */
  automationOption: optional(InstallationAutomationCodec),
})
export type AndroidInstallCommand = TypeOf<typeof AndroidInstallCommandCodec>

export const AndroidInstallCommandHelper = {
  equal: (one: AndroidInstallCommand, other: AndroidInstallCommand): boolean =>
    one.serialNumber === other.serialNumber && one.appDirectory === other.appDirectory,
}
