import { anything, optional, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../../core/errors.ts'
import { DevkitAddressCodec } from '../installer.ts'

export const IosDeviceCodec = record({
  /** The UDID of the device. */
  deviceId: text,
  name: text,
})
export type IosDevice = TypeOf<typeof IosDeviceCodec>

export const IosInstallCommandCodec = record({
  deviceName: text,
  deviceId: DevkitAddressCodec,
  appPath: text,
  /** Returned unchanged in messages. An iOS install never launches the game. */
  launchArgument: optional(text),
  /** The name of the build as shown to members. */
  deploymentName: optional(text),
})
export type IosInstallCommand = TypeOf<typeof IosInstallCommandCodec>

export const IosFindIpaMissing = makeSerializableErrorCodec('IosFindIpaMissing', noData)
export const IosFindIpaAmbiguous = makeSerializableErrorCodec('IosFindIpaAmbiguous', noData)
/** The data is the reason why the installer didn't start, or its exit code and output: `{ code, adbLog }`. */
export const IosInstallUnknownError = makeSerializableErrorCodec('IosInstallUnknownError', anything)

export const IosInstallCommandHelper = {
  equal: (one: IosInstallCommand, other: IosInstallCommand): boolean =>
    one.deviceId === other.deviceId && one.appPath === other.appPath,
}
