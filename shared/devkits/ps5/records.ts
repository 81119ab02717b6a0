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
  /** The address of the devkit. */
  hostName: text,
  /** Empty if the devkit has no name. */
  devkitName: text,
}

export const PS5DeviceCodec = record({
  ...deviceFields,
  availability: optional(nameOf(PS5DeviceAvailability)),
  connectionState: optional(nameOf(PS5DeviceConnectionState)),
  /** The user who owns the connection, as "user@machine". `''` (two single quotes) means nobody. */
  currentOwner: optional(text),
  /** Missing in the list of devkits. The page adds it from `info`. */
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
  /** True if the devkit is available or connected, no matter by whom. */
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
    /** The id of the device in the studio's device list. */
    deviceId: optional(text),
  }),
  /** The device group that the build is deployed to. */
  deviceGroup: optional(record({ id: text, name: text })),
})
export type PS5InstallCommand = TypeOf<typeof PS5InstallCommandCodec>
