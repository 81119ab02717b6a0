/** The dialogs that add, edit and delete groups of the studio's devices. */
import { useState } from 'react'

import type { DeviceGroupFields } from '../../../shared/api/devices/operations.ts'
import type { DeviceGroup } from '../../../shared/api/devices/records.ts'
import { isOvertaken, useBegun } from '../../foundation/backend/backend.ts'
import { useMember } from '../../foundation/state/state.ts'
import {
  useCreateDeviceGroup,
  useDeleteDeviceGroup,
  useDeviceGroupList,
  useUpdateDeviceGroup,
} from '../../page-shell/data/devices.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog, NameInput, TextArea } from '../../widgets/screen/screen.ts'
import { OptionalAddDeviceToGroupDialog } from './member-dialogs.tsx'
import { useRegistryEnding, useReadAgain } from './use-ending.ts'

const LONGEST_NAME = 65

interface GroupFormProps {
  title: string
  action: string
  group: DeviceGroupFields
  isBusy: boolean
  onSave(group: DeviceGroupFields): void
  onClose(): void
}

function GroupForm({ group, onSave, ...dialog }: GroupFormProps) {
  const [name, setName] = useState(group.name)
  const [description, setDescription] = useState(group.description)
  return (
    <FormDialog
      {...dialog}
      hasCloseIcon="always"
      onAction={name.trim() === '' ? undefined : () => onSave({ name, description })}
    >
      <NameInput
        required
        label={t('AppComponent.consoleManager.dialog.newDeviceGroup')}
        placeholder={t('AppComponent.consoleManager.dialog.newDeviceGroup.name.placeholder')}
        value={name}
        maxLength={LONGEST_NAME}
        isCounted={false}
        onChange={setName}
        autoFocus
      />
      <TextArea
        textAreaLabel={t('AppComponent.consoleManager.dialog.newDeviceGroup.description')}
        rows={3}
        value={description}
        onChange={({ target }) => setDescription(target.value)}
      />
    </FormDialog>
  )
}

interface NewDeviceGroupDialogProps {
  platformId: number
  onClose(): void
}

/** The group is created as soon as it has a name. Its first devices can be added right away or later. */
export function NewDeviceGroupDialog({ platformId, onClose }: NewDeviceGroupDialogProps) {
  const { namespace } = useMember()
  const { mutate, isLoading } = useCreateDeviceGroup()
  const [created, setCreated] = useState<DeviceGroup | null>(null)
  const ending = useRegistryEnding()
  return (
    <>
      <GroupForm
        title={t('AppComponent.consoleManager.dialog.newDeviceGroup.title')}
        action={t('common.add')}
        group={{ name: '', description: '' }}
        isBusy={isLoading}
        onSave={(group) =>
          mutate(
            { namespace, bodyParams: group },
            ending({
              says: t('AppComponent.consoleManager.dialog.registerNewDeviceGroup.success', {
                deviceGroupName: group.name,
              }),
              old: [useDeviceGroupList],
              onDone: setCreated,
            }),
          )
        }
        onClose={onClose}
      />
      {created && <OptionalAddDeviceToGroupDialog group={created} platformId={platformId} onSkip={onClose} />}
    </>
  )
}

interface OneGroupProps {
  group: DeviceGroup
  onClose(): void
}

export function EditDeviceGroupDialog({ group, onClose }: OneGroupProps) {
  const { namespace } = useMember()
  const { mutate, isLoading } = useUpdateDeviceGroup()
  const { begun, noteRefusal } = useBegun<DeviceGroupFields>({
    name: group.name,
    description: group.description,
  })
  const ending = useRegistryEnding()
  const readAgain = useReadAgain()
  return (
    <GroupForm
      title={t('AppComponent.consoleManager.dialog.editDeviceGroup.edit.title')}
      action={t('common.save')}
      group={group}
      isBusy={isLoading}
      onSave={(wanted) =>
        mutate(
          {
            namespace,
            deviceGroupId: group.id,
            begun,
            wanted,
            onRepaired: () => readAgain([useDeviceGroupList]),
          },
          ending({
            says: t('AppComponent.consoleManager.dialog.updatesDeviceGroup.success', {
              deviceGroupName: wanted.name,
            }),
            old: [useDeviceGroupList],
            onDone: onClose,
            onError: noteRefusal,
          }),
        )
      }
      onClose={onClose}
    />
  )
}

export function DeleteDeviceGroupDialog({ group, onClose }: OneGroupProps) {
  const { namespace } = useMember()
  // The list behind this dialog may reload, but the member has agreed to delete the group as it was.
  const [{ id, name, total_members }] = useState(group)
  const { mutate, isLoading } = useDeleteDeviceGroup()
  const ending = useRegistryEnding()
  return (
    <FormDialog
      isQuestion
      isDestructive
      title={t('AppComponent.consoleManager.dialogDeviceGroup.delete.title')}
      action={t('common.delete')}
      onAction={() =>
        void mutate(
          { namespace, deviceGroupId: id, name, total_members },
          ending({
            says: t('AppComponent.consoleManager.dialog.deleteDeviceGroup.success', {
              deviceGroupName: name,
            }),
            old: [useDeviceGroupList],
            onDone: onClose,
            onError: (failure) => isOvertaken(failure) && onClose(),
          }),
        )
      }
      isBusy={isLoading}
      onClose={onClose}
    >
      <p>{t('AppComponent.consoleManager.dialogDeviceGroup.delete.body', { deviceGroupName: name })}</p>
      <p>{t('AppComponent.consoleManager.dialogDeviceGroup.delete.body1')}</p>
    </FormDialog>
  )
}
