/** Where members send the builds of a track: to a device that the studio has registered, or to a group of them. */
import type { Device, DeviceGroup } from '../../../shared/api/devices/records.ts'

/** What a build needs to know of a device to go there. */
export type TargetDevice = Pick<Device, 'id' | 'name' | 'ip_address'>

export type Target =
  | { type: 'device'; device: TargetDevice }
  | { type: 'group'; group: Pick<DeviceGroup, 'id' | 'name'>; devices: readonly TargetDevice[] }

export const nameOfTarget = (target: Target): string =>
  target.type === 'device' ? target.device.name : target.group.name

/** Groups may have devices of several platforms, and a build is for one of them. */
export const onPlatform = (devices: readonly Device[], platformId: number): Device[] =>
  devices.filter(({ platform_id }) => platform_id === platformId)
