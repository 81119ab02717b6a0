import { anything, boolean, optional, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import { makeSerializableErrorCodec, noData } from '../../core/errors.ts'
import { DevkitAddressCodec } from '../installer.ts'

export const SwitchConnectionStatus = Enum('ONLINE', 'OFFLINE')

export const NintendoSwitchDevkitCodec = record({
  name: text,
  hardware: text,
  connection: text,
  serialNumber: text,
  ipAddress: text,
  status: text,
  isConnected: boolean,
})
export type NintendoSwitchDevkit = TypeOf<typeof NintendoSwitchDevkitCodec>

export const NintendoSwitchInstallCommandCodec = record({
  ipAddress: DevkitAddressCodec,
  appPath: text,
  launchArgument: optional(text),
  /** The name of the build as shown to members. */
  deploymentName: optional(text),
})
export type NintendoSwitchInstallCommand = TypeOf<typeof NintendoSwitchInstallCommandCodec>

export const NintendoSwitchInstallCommandHelper = {
  equal: (one: NintendoSwitchInstallCommand, other: NintendoSwitchInstallCommand): boolean =>
    one.ipAddress === other.ipAddress && one.appPath === other.appPath,
}

export const NintendoSwitchFindNspMissing = makeSerializableErrorCodec('NintendoSwitchFindNspMissing', noData)
export const NintendoSwitchFindNspAmbiguous = makeSerializableErrorCodec(
  'NintendoSwitchFindNspAmbiguous',
  noData,
)
/** The data is the reason why the tool didn't start, or its exit code and output: `{ code, adbLog }`. */
export const NintendoSwitchInstallUnknownError = makeSerializableErrorCodec(
  // This name really lacks the "Switch" that the others have.
  'NintendoInstallUnknownError',
  anything,
)
