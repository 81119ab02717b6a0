import clsx from 'clsx'
import { useState } from 'react'
import type { ReactNode } from 'react'

import type { DeviceGroup } from '../../../shared/api/devices/records.ts'
import type { HookError } from '../../foundation/backend/backend.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { DeviceGroupIcon, DeviceIcon } from '../../icons/app/app-icons.ts'
import { useDeviceGroupList, useDeviceGroupMemberList, useDeviceList } from '../../page-shell/data/devices.ts'
import { t } from '../../texts/texts.ts'
import {
  ChoiceTile,
  ChoiceTiles,
  Dialog,
  DialogBody,
  DialogHeader,
  EmptyState,
  FailedState,
  ItemList,
  ListItem,
  LoadingState,
  Note,
  StatusDot,
  ThreeDotsLoading,
} from '../../widgets/screen/screen.ts'
import { DevkitBadge } from '../kit/badges.tsx'
import { isOnline } from '../playstation/devkits.ts'
import { AddressTag } from '../registry/address-tag.tsx'
import styles from './many.module.css'
import { nameOfTarget, onPlatform } from './targets.ts'
import type { Target } from './targets.ts'
import { useFindDevkit } from './use-find-devkit.ts'
import type { FindDevkit } from './use-find-devkit.ts'
import { YesOrNo } from './yes-or-no.tsx'

interface TargetDialogProps {
  title: string
  /** Only devices of this platform are offered. */
  platformId: number
  /** The track's current default. */
  assigned?: Target | null
  /** Shown for a group without any device of the platform. */
  emptyGroup: string
  question: { title: string; ask(name: string): string }
  onChoose(target: Target): void
  onClose(): void
}

/** Lets the member choose one of the studio's devices, or a group of them. */
export function TargetDialog({ title, question, onChoose, onClose, ...lists }: TargetDialogProps) {
  const [type, setType] = useState<Target['type']>('device')
  const [target, setTarget] = useState<Target | null>(null)
  const findDevkit = useFindDevkit(lists.platformId)
  const List = type === 'device' ? Devices : Groups
  return (
    <>
      <Dialog
        dialogHeader={<DialogHeader title={title} onClose={onClose} />}
        dialogBody={
          <DialogBody className={styles.targets}>
            <ChoiceTiles label={title} columns={2} isSingle>
              <ChoiceTile
                isChosen={type === 'device'}
                icon={<DeviceIcon size={16} />}
                onClick={() => setType('device')}
              >
                {t('InstallationView.dialog.deployTo.option.device')}
              </ChoiceTile>
              <ChoiceTile
                isChosen={type === 'group'}
                icon={<DeviceGroupIcon size={16} />}
                onClick={() => setType('group')}
              >
                {t('InstallationView.dialog.deployTo.option.group')}
              </ChoiceTile>
            </ChoiceTiles>
            <List {...lists} findDevkit={findDevkit} onPick={setTarget} />
          </DialogBody>
        }
      />
      {target && (
        <YesOrNo title={question.title} onYes={() => onChoose(target)} onNo={() => setTarget(null)}>
          <p>{question.ask(nameOfTarget(target))}</p>
        </YesOrNo>
      )}
    </>
  )
}

interface ListProps extends Pick<TargetDialogProps, 'platformId' | 'assigned' | 'emptyGroup'> {
  findDevkit: FindDevkit
  onPick(target: Target): void
}

interface RowsProps<Row> {
  label: string
  answer: { data?: Row[] | undefined; error: HookError | null; refetch(): unknown }
  emptyText: string
  draw(row: Row): ReactNode
}

function Rows<Row>({ label, answer: { data, error, refetch }, emptyText, draw }: RowsProps<Row>) {
  if (data && data.length > 0) return <ItemList isRuled>{data.map(draw)}</ItemList>
  if (data) return <EmptyState title={emptyText} />
  if (error) return <FailedState error={error.error} label={label} onRefresh={() => void refetch()} />
  return <LoadingState />
}

const StillAsking = () => <ThreeDotsLoading loadingSize="sm" />

const Assigned = () => <DevkitBadge>{t('AppComponent.consoleManager.device.assigned')}</DevkitBadge>

function Devices({ platformId, assigned, findDevkit, onPick }: ListProps) {
  const devices = useDeviceList({ namespace: useMember().namespace, platformType: platformId })
  return (
    <Rows
      label={t('AppComponent.consoleManager.device')}
      answer={devices}
      emptyText={t('AppComponent.consoleManager.noDevice')}
      draw={(device) => {
        const devkit = findDevkit(device)
        return (
          <ListItem
            key={device.id}
            avatar={<AddressTag>{device.ip_address}</AddressTag>}
            title={device.name}
            subtitle={<SDKVersion version={devkit && devkit.sdkVersion} />}
            rightComponent={
              <span className={styles.right}>
                {assigned?.type === 'device' && assigned.device.id === device.id && <Assigned />}
                <OnlineBadge devkit={devkit} />
              </span>
            }
            onClick={() => onPick({ type: 'device', device })}
          />
        )
      }}
    />
  )
}

function SDKVersion({ version }: { version: string | null | undefined }) {
  if (version === undefined) return <StillAsking />
  if (version) return t('AppComponent.consoleManager.device.sdkVersion', { sdk: version })
  return <Note type="warning">{t('AppComponent.consoleManager.noSdkYet')}</Note>
}

function OnlineBadge({ devkit }: { devkit: ReturnType<FindDevkit> }) {
  if (devkit === undefined) return <StillAsking />
  const isGood = devkit !== null && isOnline(devkit)
  return (
    <span className={clsx(styles.online, isGood && styles.isOnline)}>
      <StatusDot state={isGood ? 'ok' : 'off'}>{isGood ? t('common.online') : t('common.offline')}</StatusDot>
    </span>
  )
}

function Groups(props: ListProps) {
  return (
    <Rows
      label={t('AppComponent.consoleManager.deviceGroup')}
      answer={useDeviceGroupList({ namespace: useMember().namespace })}
      emptyText={t('AppComponent.consoleManager.noGroup')}
      draw={(group) => <GroupRow key={group.id} {...props} group={group} />}
    />
  )
}

function GroupRow({
  group,
  platformId,
  assigned,
  emptyGroup,
  findDevkit,
  onPick,
}: ListProps & { group: DeviceGroup }) {
  const { id, name, description } = group
  const notify = useNotify()
  const members = useDeviceGroupMemberList({ namespace: useMember().namespace, deviceGroupId: id })
  const devices = members.data && onPlatform(members.data.members, platformId)

  function pick(): void {
    if (devices && devices.length > 0) return onPick({ type: 'group', group, devices })
    if (devices) return notify.warn(emptyGroup)
    if (members.error) notify.failure(members.error)
    void members.refetch()
  }
  const found = devices?.map(findDevkit) ?? []
  const online = found.filter((devkit) => devkit && isOnline(devkit)).length
  const isAsking = members.isLoading || found.includes(undefined)
  return (
    <ListItem
      title={name}
      subtitle={description}
      rightComponent={
        <span className={styles.right}>
          {isAsking && <StillAsking />}
          {assigned?.type === 'group' && assigned.group.id === id && <Assigned />}
          {devices && (online > 0 || !isAsking) && (
            <span className={styles.count}>{`(${online}/${devices.length})`}</span>
          )}
        </span>
      }
      {...(!members.isLoading && { onClick: pick })}
    />
  )
}
