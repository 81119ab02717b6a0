import type { Track } from '../../../shared/api/tracks/records.ts'
import type { DefaultDevkitDevice } from '../../../shared/frame/devkit-target.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useDeviceGroupMemberList, useDeviceList } from '../../page-shell/data/devices.ts'
import { useTrackDefaultDevkitDevicePersistor } from '../../page-shell/shared-state/devkits.ts'
import { onPlatform } from './targets.ts'
import type { Target, TargetDevice } from './targets.ts'

type Kept = DefaultDevkitDevice['devkitDevice']

const describe = ({ id, name, ip_address }: TargetDevice) => ({ id, name, ipAddress: ip_address })
const read = ({ id, name, ipAddress }: ReturnType<typeof describe>) => ({ id, name, ip_address: ipAddress })

/** Describes a target in the form that this machine stores. */
export function toKeep(target: Target): Kept {
  if (target.type === 'device') return { type: 'device', device: describe(target.device) }
  const { id, name } = target.group
  return { type: 'group', deviceGroup: { id, name, devices: target.devices.map(describe) } }
}

/**
 * Returns the member's default target for the builds of a track, with the latest data that the page has. Null if there
 * is none.
 */
export function useDefaultTarget(track: Track): Target | null {
  const { defaultDevkitDevice } = useTrackDefaultDevkitDevicePersistor()
  const kept = defaultDevkitDevice[track.id]?.devkitDevice
  const { namespace } = useMember()
  const groupId = kept?.type === 'group' ? kept.deviceGroup.id : ''
  // Other members may have changed the devices since the target was stored here.
  const { data: devices } = useDeviceList({
    namespace,
    platformType: track.platform_id,
    enabled: kept?.type === 'device',
  })
  const group = useDeviceGroupMemberList({ namespace, deviceGroupId: groupId, enabled: groupId !== '' })
  if (!kept) return null

  if (kept.type === 'device') {
    const device = devices?.find(({ id }) => id === kept.device.id)
    return { type: 'device', device: device ?? read(kept.device) }
  }
  // While another group loads, these are still the members of the previous one.
  const members = group.isPlaceholderData ? undefined : group.data?.members
  return {
    type: 'group',
    group: kept.deviceGroup,
    devices: members ? onPlatform(members, track.platform_id) : kept.deviceGroup.devices.map(read),
  }
}
