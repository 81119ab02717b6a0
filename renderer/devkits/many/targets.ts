/** The targets for a track's builds: a device that the studio has registered, or a group of them. */
import type { Device, DeviceGroup } from '../../../shared/api/devices/records.ts'

/** The data of a device that a deploy needs. */
export type TargetDevice = Pick<Device, 'id' | 'name' | 'ip_address'>

export type Target =
  | { type: 'device'; device: TargetDevice }
  | { type: 'group'; group: Pick<DeviceGroup, 'id' | 'name'>; devices: readonly TargetDevice[] }

export const nameOfTarget = (target: Target): string =>
  target.type === 'device' ? target.device.name : target.group.name

/** Returns the devices of one platform. Groups may contain several platforms, but a build is for only one. */
export const onPlatform = (devices: readonly Device[], platformId: number): Device[] =>
  devices.filter(({ platform_id }) => platform_id === platformId)
