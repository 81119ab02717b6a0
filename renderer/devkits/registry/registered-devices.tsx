/** The devices of one platform that the studio has registered, and its groups of devices. */
import { useState } from 'react'
import type { ReactNode } from 'react'

import type { Device, DeviceGroup } from '../../../shared/api/devices/records.ts'
import type { HookError } from '../../foundation/backend/backend.ts'
import { useOpened } from '../../foundation/hooks/hooks.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { CheckIcon, DeviceGroupIcon, DeviceIcon } from '../../icons/app/app-icons.ts'
import { PlusIcon } from '../../icons/core/core-icons.ts'
import { useDeviceGroupList, useDeviceGroupMemberList, useDeviceList } from '../../page-shell/data/devices.ts'
import { usePlatforms } from '../../page-shell/shared-state/platforms.ts'
import { RichText, t } from '../../texts/texts.ts'
import {
  Button,
  ButtonSize,
  ButtonVariant,
  DropdownItem,
  DropdownMenu,
  EmptyState,
  FailedState,
  LoadingState,
  RowActions,
  ScrollTable,
  SectionHead,
  TableRowSize,
  ThreeDotsLoading,
  TwoLines,
} from '../../widgets/screen/screen.ts'
import { AddressCell } from './address-tag.tsx'
import { DeleteDeviceDialog, EditDeviceDialog, RegisterNewDeviceDialog } from './device-dialogs.tsx'
import { DeleteDeviceGroupDialog, EditDeviceGroupDialog, NewDeviceGroupDialog } from './group-dialogs.tsx'
import { DeviceGroupDialog } from './member-dialogs.tsx'
import styles from './registered-devices.module.css'

/** Which of the registered devices were added on this machine, and the functions that add them. */
export interface LocalDevices {
  hasDevice(device: Device): boolean
  hasGroup(group: DeviceGroup): boolean
  isAdding(id: string): boolean
  addDevice(device: Device): void
  addGroup(group: DeviceGroup, members: readonly Device[]): void
}

interface RegisteredDevicesProps {
  platformId: number | undefined
  /** Null if this machine cannot use devices of the platform. */
  local: LocalDevices | null
}

export const RegisteredDevices = ({ platformId, local }: RegisteredDevicesProps) => (
  <section className={styles.registry}>
    <SectionHead>{t('ps5Manager.registeredDevice.title')}</SectionHead>
    <div className={styles.lists}>
      <DeviceList platformId={platformId} local={local} />
      <GroupList platformId={platformId} local={local} />
    </div>
  </section>
)

interface ListProps<Row> {
  icon: ReactNode
  title: string
  /** Opens the form for a new entry. Undefined if none can be created. */
  action?: { name: string; onClick(): void } | false
  answer: { data?: Row[] | undefined; error: HookError | null; refetch(): unknown }
  /** Shown while the list is empty. */
  emptyTitle: string
  emptyText: ReactNode
  rowSize?: TableRowSize
  draw(row: Row): ReactNode
}

function List<Row>(props: ListProps<Row>) {
  const { icon, title, action } = props
  return (
    <section className={styles.list}>
      <header className={styles.head}>
        {icon}
        <h3>{title}</h3>
        {action && (
          <Button
            className={styles.action}
            buttonVariant={ButtonVariant.secondary}
            buttonSize={ButtonSize.small}
            onClick={action.onClick}
          >
            {action.name}
          </Button>
        )}
      </header>
      <Rows {...props} />
    </section>
  )
}

function Rows<Row>({ title, answer, emptyTitle, emptyText, rowSize, draw }: ListProps<Row>) {
  const { data, error, refetch } = answer
  if (!data && error)
    return <FailedState error={error.error} label={title} onRefresh={() => void refetch()} />
  if (!data) return <LoadingState />
  if (data.length === 0) return <EmptyState title={emptyTitle} message={emptyText} />
  return <ScrollTable rowSize={rowSize} tableContent={() => data.map(draw)} />
}

/** The last cell of a row. */
const RowMenu = ({ onEdit, onDelete }: Record<'onEdit' | 'onDelete', () => void>) => (
  <td style={{ width: 56 }}>
    <RowActions>
      <DropdownMenu
        items={
          <>
            <DropdownItem onClick={onEdit}>{t('common.edit')}</DropdownItem>
            <DropdownItem isDestructive onClick={onDelete}>
              {t('common.delete')}
            </DropdownItem>
          </>
        }
      />
    </RowActions>
  </td>
)

function DeviceList({ platformId, local }: RegisteredDevicesProps) {
  const { namespace } = useMember()
  const [isRegistering, setIsRegistering] = useState(false)
  const devices = useDeviceList({
    namespace,
    platformType: platformId ?? 0,
    enabled: platformId !== undefined,
  })
  // Devices are requested by platform, so the platforms have to be loaded first.
  const { error, isFetching, readAgain } = usePlatforms()
  const platforms = { data: isFetching || error ? undefined : [], error, refetch: readAgain }
  const list = (
    <List
      icon={<DeviceIcon size={16} />}
      title={t('AppComponent.consoleManager.device')}
      action={
        platformId !== undefined && {
          name: t('AppComponent.consoleManager.register'),
          onClick: () => setIsRegistering(true),
        }
      }
      answer={platformId === undefined ? platforms : devices}
      emptyTitle={t('AppComponent.consoleManager.noDevice')}
      emptyText={
        <RichText i18nKey="AppComponent.consoleManager.noDevice.description" components={{ 1: <br /> }} />
      }
      draw={(device) => <DeviceRow key={device.id} device={device} local={local} />}
    />
  )
  return (
    <>
      {list}
      {isRegistering && platformId !== undefined && (
        <RegisterNewDeviceDialog platformId={platformId} onClose={() => setIsRegistering(false)} />
      )}
    </>
  )
}

function DeviceRow({ device, local }: { device: Device; local: LocalDevices | null }) {
  const { opened: dialog, open, close: onClose } = useOpened<'edit' | 'delete'>()
  return (
    <tr>
      <AddressCell>{device.ip_address}</AddressCell>
      <td role="rowheader">
        <TwoLines>{device.name}</TwoLines>
        {dialog === 'edit' && <EditDeviceDialog device={device} onClose={onClose} />}
        {dialog === 'delete' && <DeleteDeviceDialog device={device} onClose={onClose} />}
      </td>
      <td style={{ width: 156 }}>
        {local && (
          <AddToLocal
            isHere={local.hasDevice(device)}
            isAdding={local.isAdding(device.id)}
            onClick={() => local.addDevice(device)}
          />
        )}
      </td>
      <RowMenu onEdit={() => open('edit')} onDelete={() => open('delete')} />
    </tr>
  )
}

function GroupList({ platformId, local }: RegisteredDevicesProps) {
  const groups = useDeviceGroupList({ namespace: useMember().namespace })
  const [isAdding, setIsAdding] = useState(false)
  const list = (
    <List
      icon={<DeviceGroupIcon size={16} />}
      title={t('AppComponent.consoleManager.deviceGroup')}
      action={
        platformId !== undefined && {
          name: t('AppComponent.consoleManager.add'),
          onClick: () => setIsAdding(true),
        }
      }
      answer={groups}
      emptyTitle={t('AppComponent.consoleManager.noGroup')}
      emptyText={
        <RichText i18nKey="AppComponent.consoleManager.noGroup.description" components={{ 1: <br /> }} />
      }
      rowSize={TableRowSize.large}
      draw={(group) => <GroupRow key={group.id} group={group} platformId={platformId} local={local} />}
    />
  )
  return (
    <>
      {list}
      {isAdding && platformId !== undefined && (
        <NewDeviceGroupDialog platformId={platformId} onClose={() => setIsAdding(false)} />
      )}
    </>
  )
}

function GroupRow({ group, platformId, local }: RegisteredDevicesProps & { group: DeviceGroup }) {
  const { opened: dialog, open, close: onClose } = useOpened<'members' | 'edit' | 'delete'>()
  const { id, name, description, total_members } = group
  const notify = useNotify()
  const { data, error, isLoading, refetch } = useDeviceGroupMemberList({
    namespace: useMember().namespace,
    deviceGroupId: id,
  })
  function add(): void {
    if (data) return local?.addGroup(group, data.members)
    if (error) notify.failure(error)
    void refetch()
  }
  return (
    <tr>
      <td role="rowheader">
        <TwoLines second={description}>{name}</TwoLines>
        {dialog === 'members' && platformId !== undefined && (
          <DeviceGroupDialog group={group} platformId={platformId} onClose={onClose} />
        )}
        {dialog === 'edit' && <EditDeviceGroupDialog group={group} onClose={onClose} />}
        {dialog === 'delete' && <DeleteDeviceGroupDialog group={group} onClose={onClose} />}
      </td>
      <td style={{ width: 104 }} className="isNumber">
        <Button
          buttonVariant={ButtonVariant.link}
          buttonSize={ButtonSize.small}
          disabled={platformId === undefined}
          onClick={() => open('members')}
        >
          {t('AppComponent.consoleManager.device.numberOfDevices', {
            count: total_members,
            totalDevices: total_members,
          })}
        </Button>
      </td>
      <td style={{ width: 156 }}>
        {local && (
          <AddToLocal
            isHere={local.hasGroup(group)}
            isAdding={isLoading || local.isAdding(id)}
            onClick={add}
          />
        )}
      </td>
      <RowMenu onEdit={() => open('edit')} onDelete={() => open('delete')} />
    </tr>
  )
}

interface AddToLocalProps {
  isHere: boolean
  isAdding: boolean
  onClick(): void
}

function AddToLocal({ isHere, isAdding, onClick }: AddToLocalProps) {
  const look = { buttonVariant: ButtonVariant.text, buttonSize: ButtonSize.small }
  return (
    <RowActions>
      {isHere ? (
        <Button {...look} disabled icon={<CheckIcon size={14} />}>
          {t('AppComponent.consoleManager.device.addedToLocal')}
        </Button>
      ) : isAdding ? (
        <ThreeDotsLoading />
      ) : (
        <Button {...look} icon={<PlusIcon size={14} />} onClick={onClick}>
          {t('AppComponent.consoleManager.device.addToLocal')}
        </Button>
      )}
    </RowActions>
  )
}
