/** What the studio has registered: its devices of one platform, and its groups of devices. */
import type { ReactNode } from 'react'

import type { Device, DeviceGroup } from '../../../shared/api/devices/records.ts'
import type { HookError } from '../../foundation/backend/backend.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { CheckIcon, DeviceGroupIcon, DeviceIcon } from '../../icons/app/app-icons.ts'
import { PlusIcon } from '../../icons/core/core-icons.ts'
import { useDeviceGroupList, useDeviceGroupMemberList, useDeviceList } from '../../page-shell/data/devices.ts'
import { RichText, t } from '../../texts/texts.ts'
import {
  Button,
  ButtonSize,
  ButtonVariant,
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
import styles from './registered-devices.module.css'

/** How the registered devices stand to this machine, and how they get here. */
export interface LocalDevices {
  hasDevice(device: Device): boolean
  hasGroup(group: DeviceGroup): boolean
  isAdding(id: string): boolean
  addDevice(device: Device): void
  addGroup(group: DeviceGroup, members: readonly Device[]): void
}

interface RegisteredDevicesProps {
  platformId: number | undefined
  /** Null while this machine cannot work with devices of the platform. */
  local: LocalDevices | null
}

export const RegisteredDevices = ({ platformId, local }: RegisteredDevicesProps) => (
  <section className={styles.registry}>
    <SectionHead>{t('ps5Manager.registeredDevice.title')}</SectionHead>
    <div className={styles.lists}>
      <DeviceList platformId={platformId} local={local} />
      <GroupList local={local} />
    </div>
  </section>
)

interface ListProps<Row> {
  icon: ReactNode
  title: string
  answer: { data?: Row[] | undefined; error: HookError | null; refetch(): unknown }
  /** What to do while there is nothing. */
  emptyTitle: string
  emptyText: ReactNode
  rowSize?: TableRowSize
  draw(row: Row): ReactNode
}

function List<Row>({ icon, title, answer, emptyTitle, emptyText, rowSize, draw }: ListProps<Row>) {
  const { data, error, refetch } = answer
  return (
    <section className={styles.list}>
      <header className={styles.head}>
        {icon}
        <h3>{title}</h3>
      </header>
      {data && data.length > 0 ? (
        <ScrollTable rowSize={rowSize} tableContent={() => data.map(draw)} />
      ) : data ? (
        <EmptyState title={emptyTitle} message={emptyText} />
      ) : error ? (
        <FailedState error={error.error} label={title} onRefresh={() => void refetch()} />
      ) : (
        <LoadingState />
      )}
    </section>
  )
}

function DeviceList({ platformId, local }: RegisteredDevicesProps) {
  const { namespace } = useMember()
  const devices = useDeviceList({
    namespace,
    platformType: platformId ?? 0,
    enabled: platformId !== undefined,
  })
  return (
    <List
      icon={<DeviceIcon size={16} />}
      title={t('AppComponent.consoleManager.device')}
      answer={devices}
      emptyTitle={t('AppComponent.consoleManager.noDevice')}
      emptyText={
        <RichText i18nKey="AppComponent.consoleManager.noDevice.description" components={{ 1: <br /> }} />
      }
      draw={(device) => (
        <tr key={device.id}>
          <td style={{ width: 124 }}>
            <span className={styles.address}>{device.ip_address}</span>
          </td>
          <td>
            <TwoLines>{device.name}</TwoLines>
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
        </tr>
      )}
    />
  )
}

function GroupList({ local }: Pick<RegisteredDevicesProps, 'local'>) {
  const groups = useDeviceGroupList({ namespace: useMember().namespace })
  return (
    <List
      icon={<DeviceGroupIcon size={16} />}
      title={t('AppComponent.consoleManager.deviceGroup')}
      answer={groups}
      emptyTitle={t('AppComponent.consoleManager.noGroup')}
      emptyText={
        <RichText i18nKey="AppComponent.consoleManager.noGroup.description" components={{ 1: <br /> }} />
      }
      rowSize={TableRowSize.large}
      draw={(group) => <GroupRow key={group.id} group={group} local={local} />}
    />
  )
}

function GroupRow({ group, local }: { group: DeviceGroup; local: LocalDevices | null }) {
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
      <td>
        <TwoLines second={description}>{name}</TwoLines>
      </td>
      <td style={{ width: 104 }} className="isNumber">
        {t('AppComponent.consoleManager.device.numberOfDevices', {
          count: total_members,
          totalDevices: total_members,
        })}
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
