import { boolean, nameOf, optional, optionalOrNull, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import { installCommandFields, PackageCodec } from '../playstation/records.ts'

export const PS5DeviceAvailability = Enum(
  'AVAILABILITY_AVAILABLE',
  'AVAILABILITY_INUSE',
  'AVAILABILITY_UNKNOWN',
)
export const PS5DeviceConnectionState = Enum(
  'CONNECTION_STATE_NONE',
  'CONNECTION_STATE_OBSERVER',
  'CONNECTION_STATE_OWNER_USER',
  'CONNECTION_STATE_OWNER_HOST_TOOL',
)
export const PS5DevicePowerState = Enum(
  'DISPLAY_POWER_STATE_ON',
  'DISPLAY_POWER_STATE_OFF',
  'DISPLAY_POWER_STATE_GOING_TO_REST_MODE',
  'DISPLAY_POWER_STATE_REST_MODE_SUSPEND_TO_STORAGE',
  'DISPLAY_POWER_STATE_POWERING_ON',
  'DISPLAY_POWER_STATE_POWERING_OFF',
)

const deviceFields = {
  default: boolean,
  macAddress: text,
  /** The address. */
  hostName: text,
  /** Empty for a devkit that nobody has named. */
  devkitName: text,
}

export const PS5DeviceCodec = record({
  ...deviceFields,
  availability: optional(nameOf(PS5DeviceAvailability)),
  connectionState: optional(nameOf(PS5DeviceConnectionState)),
  /** As "user@machine"; two single quotes stand for nobody. */
  currentOwner: optional(text),
  /** The list of devkits doesn't tell it: the page completes it from the information on each. */
  sdkVersion: optionalOrNull(text),
  displayPowerState: optional(nameOf(PS5DevicePowerState)),
})
export type PS5Device = TypeOf<typeof PS5DeviceCodec>

export const PS5DeviceInfoCodec = record({ ...deviceFields, sdkVersion: text })
export type PS5DeviceInfo = TypeOf<typeof PS5DeviceInfoCodec>

const isOwned = ({ connectionState }: Pick<PS5Device, 'connectionState'>): boolean =>
  connectionState === PS5DeviceConnectionState.CONNECTION_STATE_OWNER_HOST_TOOL ||
  connectionState === PS5DeviceConnectionState.CONNECTION_STATE_OWNER_USER

export const PS5DeviceHelper = {
  isConnectedByUser: ({
    device,
    usernameAndUserDomain,
  }: {
    device: PS5Device
    usernameAndUserDomain: string
  }): boolean => device.currentOwner === usernameAndUserDomain && isOwned(device),
  /** Whoever owns it. */
  isAvailableOrUsable: (device: Pick<PS5Device, 'availability' | 'connectionState'>): boolean =>
    device.availability === PS5DeviceAvailability.AVAILABILITY_AVAILABLE || isOwned(device),
}

export const PS5PackageCodec = PackageCodec
export type PS5Package = TypeOf<typeof PS5PackageCodec>

export const PS5RunningPackageCodec = record({ id: text, titleId: text, name: text, PID: text })
export type PS5RunningPackage = TypeOf<typeof PS5RunningPackageCodec>

export const PS5InstallCommandCodec = record({
  ...installCommandFields,
  additionalData: record({
    gameName: text,
    trackId: optional(text),
    buildId: optional(text),
    /** The studio's id of the device. */
    deviceId: optional(text),
  }),
  /** The group that the build was sent to. */
  deviceGroup: optional(record({ id: text, name: text })),
})
export type PS5InstallCommand = TypeOf<typeof PS5InstallCommandCodec>
