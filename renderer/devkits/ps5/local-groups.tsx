import { useState } from 'react'

import type { DeviceGroup } from '../../../shared/api/devices/records.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useDeviceGroupList, useDeviceGroupMemberList } from '../../page-shell/data/devices.ts'
import { useLocalDevicePersistor } from '../../page-shell/shared-state/devkits.ts'
import { t } from '../../texts/texts.ts'
import { DropdownItem, StatusDot, ThreeDotsLoading } from '../../widgets/screen/screen.ts'
import { DeviceCard } from '../kit/device-card.tsx'
import { findDevkitOf, isOnline } from '../playstation/devkits.ts'
import type { ConsoleDevkits } from '../playstation/devkits.ts'
import { DeviceGroupDialog } from '../registry/member-dialogs.tsx'
import { usePS5PlatformId } from './platform-id.ts'

/** The groups of the studio's devices that the member has added to this machine. */
export function LocalGroups({ devkits }: { devkits: ConsoleDevkits }) {
  const { localDeviceGroupList, onDeleteLocalDeviceGroup } = useLocalDevicePersistor({ platform: 'ps5' })
  const { data: groups = [] } = useDeviceGroupList({ namespace: useMember().namespace })
  return Object.values(localDeviceGroupList).map((group) => (
    <GroupCard
      key={group.id}
      // Another member may have changed or deleted the group since it was added here.
      group={groups.find(({ id }) => id === group.id) ?? group}
      devkits={devkits}
      onRemove={() => void onDeleteLocalDeviceGroup(group.id, 'ps5')}
    />
  ))
}

interface GroupCardProps {
  group: DeviceGroup
  devkits: ConsoleDevkits
  onRemove(): void
}

function GroupCard({ group, devkits, onRemove }: GroupCardProps) {
  const { id, name, description, total_members: count } = group
  const platformId = usePS5PlatformId()
  const [isOpen, setIsOpen] = useState(false)
  const { data, isLoading } = useDeviceGroupMemberList({
    namespace: useMember().namespace,
    deviceGroupId: id,
  })
  const online = data?.members.filter((device) => {
    const devkit = findDevkitOf(device, devkits)
    return devkit && isOnline(devkit)
  })
  const card = (
    <DeviceCard
      name={name}
      isHere={false}
      line={description}
      badges={t('ps5Manager.deviceGroup.devices', { count })}
      foot={
        isLoading ? (
          <ThreeDotsLoading loadingSize="sm" />
        ) : (
          <StatusDot state="off">{`(${online?.length ?? 0}/${count})`}</StatusDot>
        )
      }
      menu={
        <>
          {platformId !== undefined && (
            <DropdownItem onClick={() => setIsOpen(true)}>
              {t('ps5Manager.localDevice.viewDevices')}
            </DropdownItem>
          )}
          <DropdownItem isDestructive onClick={onRemove}>
            {t('ps5Manager.localDevice.remove')}
          </DropdownItem>
        </>
      }
    />
  )
  return (
    <>
      {card}
      {isOpen && platformId !== undefined && (
        <DeviceGroupDialog group={group} platformId={platformId} onClose={() => setIsOpen(false)} />
      )}
    </>
  )
}
