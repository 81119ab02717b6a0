/** The dialogs that change which devices belong to a group. */
import { useState } from 'react'
import type { ReactNode } from 'react'

import type { Device, DeviceGroup } from '../../../shared/api/devices/records.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { TOAST_MS, useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import {
  useChangeDeviceGroupMembers,
  useDeviceGroupList,
  useDeviceGroupMemberList,
  useDeviceList,
} from '../../page-shell/data/devices.ts'
import { t } from '../../texts/texts.ts'
import {
  Dialog,
  DialogBody,
  DialogHeader,
  EmptyState,
  FailedState,
  FormDialog,
  FormGroup,
  InputLabel,
  LoadingState,
  RemoveButton,
  RowActions,
  ScrollTable,
  SelectInputWithSearch,
  TwoLines,
} from '../../widgets/screen/screen.ts'
import { AddressCell, AddressTag } from './address-tag.tsx'
import styles from './member-dialogs.module.css'
import { useRegistryEnding, useReadAgain } from './use-ending.ts'

interface DevicePickerProps {
  platformId: number
  /** Devices that cannot be chosen. */
  taken: readonly Device[]
  onChoose(device: Device): void
}

/** Returns the devices that the page behind the dialog has already loaded. */
const useListed = (platformId: number) =>
  useDeviceList({ namespace: useMember().namespace, platformType: platformId, enabled: false }).data ?? []

function DevicePicker({ platformId, taken, onChoose }: DevicePickerProps) {
  const free = useListed(platformId).filter(({ id }) => !taken.some((device) => device.id === id))
  return (
    <SelectInputWithSearch
      placeholder={t('AppComponent.consoleManager.dialog.deviceGroup.placeholder')}
      options={free.map((device) => ({
        value: device.id,
        label: device.name,
        renderOption: (
          <span className={styles.option}>
            <AddressTag>{device.ip_address}</AddressTag>
            <span className="menuRowText">{device.name}</span>
          </span>
        ),
      }))}
      onSelect={({ value }) => {
        const device = free.find(({ id }) => id === value)
        if (device) onChoose(device)
      }}
    />
  )
}

interface DeviceLineProps {
  device: Device
  onRemove(): void
}

const DeviceLine = ({ device, onRemove }: DeviceLineProps) => (
  <tr>
    <AddressCell>{device.ip_address}</AddressCell>
    <td role="rowheader">
      <TwoLines isValue>{device.name}</TwoLines>
    </td>
    <td style={{ width: 56 }}>
      <RowActions>
        <RemoveButton name={device.name} onClick={onRemove} />
      </RowActions>
    </td>
  </tr>
)

interface DeviceLinesProps {
  label: string
  devices: readonly Device[]
  draw(device: Device): ReactNode
}

const DeviceLines = ({ label, devices, draw }: DeviceLinesProps) => (
  <div>
    <InputLabel label={label} />
    {devices.length > 0 ? (
      <ScrollTable className={styles.devices} tableContent={() => devices.map(draw)} />
    ) : (
      <EmptyState
        title={t('AppComponent.consoleManager.dialog.addDeviceToGroup.emptyData.title')}
        message={t('AppComponent.consoleManager.dialog.addDeviceToGroup.emptyData.description')}
      />
    )}
  </div>
)

interface GroupDialogProps {
  group: DeviceGroup
  /** Only devices of one platform are offered. */
  platformId: number
}

const changed = [useDeviceGroupMemberList, useDeviceGroupList]

/** Shows the devices of a group. A removed device disappears at once, and comes back if the backend refuses. */
export function DeviceGroupDialog({ group, platformId, onClose }: GroupDialogProps & { onClose(): void }) {
  const { data, error, refetch } = useDeviceGroupMemberList({
    namespace: useMember().namespace,
    deviceGroupId: group.id,
  })
  const [chosen, setChosen] = useState<Device | null>(null)
  return (
    <>
      <Dialog
        dialogHeader={
          <DialogHeader
            title={t('AppComponent.consoleManager.dialog.deviceGroup.title', { deviceGroupName: group.name })}
            onClose={onClose}
          />
        }
        dialogBody={
          <DialogBody>
            <FormGroup>
              <DevicePicker platformId={platformId} taken={data?.members ?? []} onChoose={setChosen} />
              {data ? (
                <DeviceLines
                  label={t('AppComponent.consoleManager.dialog.deviceGroup.label')}
                  devices={data.members}
                  draw={(device) => <Member key={device.id} group={group} device={device} />}
                />
              ) : error ? (
                <FailedState error={error.error} label={group.name} onRefresh={() => void refetch()} />
              ) : (
                <LoadingState />
              )}
            </FormGroup>
          </DialogBody>
        }
      />
      {chosen && (
        <AddDeviceToGroupDialog
          group={group}
          platformId={platformId}
          singleSelectedDevice={chosen}
          onClose={() => setChosen(null)}
        />
      )}
    </>
  )
}

function Member({ group, device }: { group: DeviceGroup; device: Device }) {
  const { namespace } = useMember()
  const { mutate } = useChangeDeviceGroupMembers()
  const { isBusy, run } = useTask()
  const readAgain = useReadAgain()
  const notify = useNotify()

  async function remove(): Promise<void> {
    const change = {
      namespace,
      deviceGroupId: group.id,
      removed: [device.id],
      onRepaired: () => readAgain(changed),
    }
    await mutate(change, { onError: (failure) => notify.failure(failure, TOAST_MS) })
    await readAgain(changed)
  }
  return isBusy ? null : <DeviceLine device={device} onRemove={() => run(remove)} />
}

interface AddDevicesDialogProps extends GroupDialogProps {
  title: string
  label: string
  first?: Device
  dismissal: string
  canLeaveWork?: boolean
  onClose(): void
}

function AddDevicesDialog({ group, platformId, label, first, onClose, ...dialog }: AddDevicesDialogProps) {
  const { namespace } = useMember()
  // The dialog behind this one has already loaded the members. A new group has none.
  const { data } = useDeviceGroupMemberList({ namespace, deviceGroupId: group.id, enabled: false })
  const [picked, setPicked] = useState<readonly Device[]>(first ? [first] : [])
  const listed = useListed(platformId)
  // Without devices that another member has deleted since
  const chosen = picked.filter(({ id }) => listed.some((device) => device.id === id))
  const { mutate, isLoading } = useChangeDeviceGroupMembers()
  const ending = useRegistryEnding()
  const readAgain = useReadAgain()

  const add = () =>
    void mutate(
      {
        namespace,
        deviceGroupId: group.id,
        added: chosen.map(({ id }) => id),
        onRepaired: () => readAgain(changed),
      },
      ending({
        says: t('AppComponent.consoleManager.dialog.registerNewDeviceGroupMember.success', {
          deviceGroupName: group.name,
        }),
        old: [...changed, useDeviceList],
        onDone: onClose,
      }),
    )
  return (
    <FormDialog
      {...dialog}
      hasCloseIcon="always"
      action={t('common.add')}
      onAction={chosen.length > 0 ? add : undefined}
      isBusy={isLoading}
      onClose={onClose}
    >
      <DevicePicker
        platformId={platformId}
        taken={[...(data?.members ?? []), ...chosen]}
        onChoose={(device) => setPicked([device, ...chosen])}
      />
      <DeviceLines
        label={label}
        devices={chosen}
        draw={(device) => (
          <DeviceLine
            key={device.id}
            device={device}
            onRemove={() => setPicked(chosen.filter((other) => other !== device))}
          />
        )}
      />
    </FormDialog>
  )
}

interface AddDeviceToGroupDialogProps extends GroupDialogProps {
  /** This device is chosen from the start. */
  singleSelectedDevice: Device
  onClose(): void
}

const AddDeviceToGroupDialog = ({ singleSelectedDevice, ...dialog }: AddDeviceToGroupDialogProps) => (
  <AddDevicesDialog
    {...dialog}
    title={t('AppComponent.consoleManager.dialog.addDeviceToGroup.title', {
      deviceGroupName: dialog.group.name,
    })}
    label={t('AppComponent.consoleManager.dialog.addDeviceToGroup.label')}
    first={singleSelectedDevice}
    dismissal={t('common.cancel')}
    canLeaveWork
  />
)

/** For a group that has just been created. */
export const OptionalAddDeviceToGroupDialog = ({
  onSkip,
  ...dialog
}: GroupDialogProps & { onSkip(): void }) => (
  <AddDevicesDialog
    {...dialog}
    title={t('AppComponent.consoleManager.dialog.optionalAddDeviceToGroup.title', {
      deviceGroupName: dialog.group.name,
    })}
    label={t('AppComponent.consoleManager.dialog.optionalAddDeviceToGroup.label')}
    dismissal={t('common.skip')}
    onClose={onSkip}
  />
)
