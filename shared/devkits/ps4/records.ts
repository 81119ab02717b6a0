import { boolean, nameOf, nullable, optional, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import { installCommandFields, PackageCodec } from '../playstation/records.ts'

export const PS4DeviceConnectionState = Enum(
  'CONNECTION_AVAILABLE',
  'CONNECTION_CONNECTED',
  'CONNECTION_IN_USE',
)
export const PS4PowerStatus = Enum(
  'POWER_STATUS_UNKNOWN',
  'POWER_STATUS_ON',
  'POWER_STATUS_STANDBY',
  'POWER_STATUS_SUSPEND',
  'POWER_STATUS_MAIN_ON_STANDBY',
  'POWER_STATUS_OFF',
)

const deviceFields = {
  default: boolean,
  /** The address of the devkit. */
  host: text,
  name: nullable(text),
  macAddress: text,
  powerStatus: nameOf(PS4PowerStatus),
  /** The user who is connected, as "user@machine". */
  connectionInfo: nullable(text),
}

export const PS4DeviceCodec = record(deviceFields)
export type PS4Device = TypeOf<typeof PS4DeviceCodec>

export const PS4DeviceInfoCodec = record({
  ...deviceFields,
  connectionState: nameOf(PS4DeviceConnectionState),
  sdkVersion: text,
})
export type PS4DeviceInfo = TypeOf<typeof PS4DeviceInfoCodec>

export const PS4DeviceHelper = {
  isConnectedByUser: ({
    device,
    usernameAndUserDomain,
  }: {
    device: PS4DeviceInfo
    usernameAndUserDomain: string
  }): boolean =>
    device.connectionInfo === usernameAndUserDomain &&
    device.connectionState === PS4DeviceConnectionState.CONNECTION_CONNECTED,
}

export const PS4PackageCodec = PackageCodec
export type PS4Package = TypeOf<typeof PS4PackageCodec>

export const PS4PackageRunningCodec = record({
  appId: text,
  titleId: text,
  name: text,
  state: text,
  PID: text,
})
export type PS4PackageRunning = TypeOf<typeof PS4PackageRunningCodec>

export const PS4InstallCommandCodec = record({
  ...installCommandFields,
  additionalData: record({ gameName: text, trackId: optional(text), buildId: optional(text) }),
})
export type PS4InstallCommand = TypeOf<typeof PS4InstallCommandCodec>
