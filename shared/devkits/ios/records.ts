import { anything, optional, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../../core/errors.ts'
import { DevkitAddressCodec } from '../installer.ts'

export const IosDeviceCodec = record({
  /** The UDID, by which the tools know the device. */
  deviceId: text,
  name: text,
})
export type IosDevice = TypeOf<typeof IosDeviceCodec>

export const IosInstallCommandCodec = record({
  deviceName: text,
  deviceId: DevkitAddressCodec,
  appPath: text,
  /** Carried along; an install never launches the game. */
  launchArgument: optional(text),
  /** What members know the build by. */
  deploymentName: optional(text),
})
export type IosInstallCommand = TypeOf<typeof IosInstallCommandCodec>

export const IosFindIpaMissing = makeSerializableErrorCodec('IosFindIpaMissing', noData)
export const IosFindIpaAmbiguous = makeSerializableErrorCodec('IosFindIpaAmbiguous', noData)
/** Its data is why the installer did not start, or its exit code and what it wrote: `{ code, adbLog }`. */
export const IosInstallUnknownError = makeSerializableErrorCodec('IosInstallUnknownError', anything)

export const IosInstallCommandHelper = {
  equal: (one: IosInstallCommand, other: IosInstallCommand): boolean =>
    one.deviceId === other.deviceId && one.appPath === other.appPath,
}
