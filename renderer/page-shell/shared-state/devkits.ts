/** The devkit groups and default devkits that a member has set up on this machine. */
import { useCallback } from 'react'

import { DeviceGroupCodec } from '../../../shared/api/devices/records.ts'
import type { DeviceGroup } from '../../../shared/api/devices/records.ts'
import { anything, dictionary } from '../../../shared/core/codec.ts'
import { Enum } from '../../../shared/core/enum.ts'
import type { NameOf } from '../../../shared/core/enum.ts'
import { DefaultDevkitDeviceCodec } from '../../../shared/frame/devkit-target.ts'
import type { DefaultDevkitDevice } from '../../../shared/frame/devkit-target.ts'
import { memberMap, onlyValid } from './member-map.ts'

/** The platforms whose devkits can be grouped on this machine. */
export const LocalDevicePlatforms = Enum('ps5')
type LocalDevicePlatform = NameOf<typeof LocalDevicePlatforms>

const useGroupsByPlatform = memberMap('local-device-group', dictionary(anything))

export function useLocalDevicePersistor({ platform }: { platform: LocalDevicePlatform }) {
  const { entries, change } = useGroupsByPlatform()
  const onSaveLocalDeviceGroup = useCallback(
    (groupId: string, group: DeviceGroup, ofPlatform: LocalDevicePlatform) =>
      change(ofPlatform, (groups) => ({ ...groups, [groupId]: group })),
    [change],
  )
  const onDeleteLocalDeviceGroup = useCallback(
    (groupId: string, ofPlatform: LocalDevicePlatform) =>
      change(ofPlatform, ({ [groupId]: _deleted, ...groups } = {}) => groups),
    [change],
  )
  return {
    /** Keyed by group id. */
    localDeviceGroupList: onlyValid(entries[platform] ?? {}, DeviceGroupCodec),
    onSaveLocalDeviceGroup,
    onDeleteLocalDeviceGroup,
  }
}

const useDevkitsByTrack = memberMap('track-default-device-devkit', DefaultDevkitDeviceCodec)

/** The devkit that receives a track's builds if the member doesn't choose another one. */
export function useTrackDefaultDevkitDevicePersistor() {
  const { entries, change } = useDevkitsByTrack()
  const saveTrackDefaultDevkitDevice = useCallback(
    (trackId: string, devkit: DefaultDevkitDevice) => change(trackId, () => devkit),
    [change],
  )
  return { defaultDevkitDevice: entries, saveTrackDefaultDevkitDevice }
}
