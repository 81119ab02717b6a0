/** The dialogs that add, edit and delete the studio's devices. */
import { useState } from 'react'

import type { DeviceChange } from '../../../shared/api/devices/operations.ts'
import type { Device } from '../../../shared/api/devices/records.ts'
import { isOvertaken, useBegun } from '../../foundation/backend/backend.ts'
import { useMember } from '../../foundation/state/state.ts'
import {
  useCreateDevice,
  useDeleteDevice,
  useDeviceGroupList,
  useDeviceGroupMemberList,
  useDeviceList,
  useUpdateDevice,
} from '../../page-shell/data/devices.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog, NameInput, TextArea } from '../../widgets/screen/screen.ts'
import { findAddressFault } from '../kit/addresses.ts'
import { useRegistryEnding, useReadAgain } from './use-ending.ts'

const LONGEST_TEXT = 65

interface DeviceFormProps {
  title: string
  action: string
  device: DeviceChange
  isBusy: boolean
  onSave(device: DeviceChange): void
  onClose(): void
}

function DeviceForm({ device, onSave, ...dialog }: DeviceFormProps) {
  const [name, setName] = useState(device.name)
  const [typed, setTyped] = useState(device.ip_address)
  const [description, setDescription] = useState(device.description)
  const address = typed.trim()
  const fault = address === '' ? null : findAddressFault(address)
  const isWhole = name.trim() !== '' && address !== '' && fault === null
  return (
    <FormDialog
      {...dialog}
      hasCloseIcon="always"
      onAction={isWhole ? () => onSave({ name, ip_address: address, description }) : undefined}
    >
      <NameInput
        required
        label={t('AppComponent.consoleManager.dialog.registerNewDevice')}
        placeholder={t('AppComponent.consoleManager.dialog.registerNewDevice.name.placeholder')}
        value={name}
        onChange={setName}
        maxLength={LONGEST_TEXT}
        autoFocus
      />
      <NameInput
        required
        label={t('AppComponent.consoleManager.dialog.registerNewDevice.ipAddress')}
        placeholder={t('AppComponent.consoleManager.dialog.registerNewDevice.ipAddress.name.placeholder')}
        value={typed}
        maxLength={LONGEST_TEXT}
        isCounted={false}
        onChange={setTyped}
        error={fault}
      />
      <TextArea
        textAreaLabel={t('AppComponent.consoleManager.dialog.registerNewDevice.description')}
        rows={3}
        value={description}
        onChange={({ target }) => setDescription(target.value)}
      />
    </FormDialog>
  )
}

interface RegisterNewDeviceDialogProps {
  platformId: number
  onClose(): void
}

export function RegisterNewDeviceDialog({ platformId, onClose }: RegisterNewDeviceDialogProps) {
  const { namespace } = useMember()
  const { mutate, isLoading } = useCreateDevice()
  const ending = useRegistryEnding()
  return (
    <DeviceForm
      title={t('AppComponent.consoleManager.dialog.registerNewDevice.title')}
      action={t('common.add')}
      device={{ name: '', ip_address: '', description: '' }}
      isBusy={isLoading}
      onSave={(device) =>
        mutate(
          { namespace, bodyParams: { ...device, platform_id: platformId } },
          ending({
            says: t('AppComponent.consoleManager.dialog.registerNewDevice.success', {
              deviceName: device.name,
            }),
            old: [useDeviceList],
            onDone: onClose,
          }),
        )
      }
      onClose={onClose}
    />
  )
}

interface OneDeviceProps {
  device: Device
  onClose(): void
}

/** A change of a device also changes the groups that contain it. */
const everything = [useDeviceList, useDeviceGroupList, useDeviceGroupMemberList]

export function EditDeviceDialog({ device, onClose }: OneDeviceProps) {
  const { namespace } = useMember()
  const { mutate, isLoading } = useUpdateDevice()
  const { name, ip_address, description } = device
  const { begun, noteRefusal } = useBegun<DeviceChange>({ name, ip_address, description })
  const ending = useRegistryEnding()
  const readAgain = useReadAgain()
  return (
    <DeviceForm
      title={t('AppComponent.consoleManager.dialog.editDevice.title')}
      action={t('common.save')}
      device={device}
      isBusy={isLoading}
      onSave={(wanted) =>
        mutate(
          { namespace, deviceId: device.id, begun, wanted, onRepaired: () => readAgain(everything) },
          ending({
            says: t('AppComponent.consoleManager.dialog.updatesDevice.success', { deviceName: wanted.name }),
            old: everything,
            onDone: onClose,
            onError: noteRefusal,
          }),
        )
      }
      onClose={onClose}
    />
  )
}

export function DeleteDeviceDialog({ device: { id, name }, onClose }: OneDeviceProps) {
  const { namespace } = useMember()
  const { mutate, isLoading } = useDeleteDevice()
  const ending = useRegistryEnding()
  return (
    <FormDialog
      isQuestion
      isDestructive
      title={t('AppComponent.consoleManager.dialog.delete.title')}
      action={t('common.delete')}
      onAction={() =>
        void mutate(
          { namespace, deviceId: id, name },
          ending({
            says: t('AppComponent.consoleManager.dialog.deleteDevice.success', { deviceName: name }),
            old: everything,
            onDone: onClose,
            onError: (failure) => isOvertaken(failure) && onClose(),
          }),
        )
      }
      isBusy={isLoading}
      onClose={onClose}
    >
      <p>{t('AppComponent.consoleManager.dialog.delete.body', { deviceName: name })}</p>
      <p>{t('AppComponent.consoleManager.dialog.delete.body1')}</p>
    </FormDialog>
  )
}
