/** Dialogs that rename, describe and archive a channel. */
import { useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { describeChange, useBegun } from '../../foundation/backend/backend.ts'
import { useIsOpen } from '../../foundation/hooks/hooks.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { CHANNEL_NAME_MAXLENGTH } from '../../foundation/vocabulary/constants.ts'
import { useChannelLimits } from '../../page-shell/shared-state/channel-limits.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog } from '../../widgets/screen/screen.ts'
import { ChannelNameInput, DescriptionInput } from '../creation/channel-fields.tsx'
import { describeNameRefusal } from '../creation/name-refusal.ts'
import { ArchiveChannelDialog } from '../header/membership-dialogs.tsx'
import { useEditChannel } from '../use-edit-channel.ts'
import { useOpenChannel } from '../use-membership.ts'

interface EditDialogProps {
  channel: ChannelDetail
  onClose(): void
}

/**
 * The field starts from the record's name and is on its own afterwards: useState reads its
 * argument on the first render only, so a later change to the record does not overwrite what is
 * being typed. A blank name such as "   " trims to "" and leaves the dialog without a save action.
 */
export function EditChannelNameDialog({ channel, onClose }: EditDialogProps) {
  const [name, setName] = useState(channel.name)
  // Holds the name that editing began with, which goes to edit beside the wanted one. A failed
  // save passes its error to noteRefusal before the message is chosen.
  const { begun, noteRefusal } = useBegun({ name: channel.name })
  const [refusal, setRefusal] = useState<string | null>(null)
  const { edit, isLoading } = useEditChannel()
  const notify = useNotify()
  // Read through .current when the answer arrives. A plain boolean would be frozen in the callback
  // with the value it had when saving began.
  const isOpen = useIsOpen()

  function save() {
    // Removes the message of the previous attempt, so that it does not stand under the field while
    // the new one runs.
    setRefusal(null)
    edit(
      channel,
      { begun, wanted: { name } },
      {
        onSuccess() {
          notify.success(t('AppComponent.channelSetting.editChannelName.success'))
          onClose()
        },
        onError(error) {
          noteRefusal(error)
          const reason = describeNameRefusal(error)
          // An open dialog shows the reason at the field. Once it is closed that field is gone, so
          // a notification carries the reason instead. A null reason shows no text either way.
          if (isOpen.current) setRefusal(reason)
          else if (reason) notify.warn(reason)
        },
      },
    )
  }
  return (
    <FormDialog
      title={t('AppComponent.channelSettings.editChannelName')}
      action={t('common.save')}
      onAction={name.trim() === '' ? undefined : save}
      isBusy={isLoading}
      canLeaveWork
      onClose={onClose}
    >
      <ChannelNameInput
        value={name}
        onChange={setName}
        maxLength={CHANNEL_NAME_MAXLENGTH}
        label={t('AppComponent.channelSettings.input.channelName')}
        placeholder={t('AppComponent.channelSettings.input.channelName.placeholder')}
        errorMessage={refusal}
      />
    </FormDialog>
  )
}

/**
 * Unlike a name, a description may be saved empty, so the save action is there at all times. Only
 * success closes the dialog; after a failure the typed text is still in the field for another try.
 */
export function EditChannelDescriptionDialog({ channel, onClose }: EditDialogProps) {
  const [description, setDescription] = useState(channel.description)
  const { begun, noteRefusal } = useBegun({ description: channel.description })
  const { edit, isLoading } = useEditChannel()
  const notify = useNotify()

  const save = () =>
    edit(
      channel,
      { begun, wanted: { description } },
      {
        onSuccess() {
          notify.success(t('AppComponent.channelSetting.editChannelDescription.success'))
          onClose()
        },
        onError(error) {
          noteRefusal(error)
          // The general text is used only when describeChange returns null or undefined for this
          // error.
          notify.warn(describeChange(error) ?? t('AppComponent.channelSetting.editChannelDescription.error'))
        },
      },
    )
  return (
    <FormDialog
      title={t('AppComponent.channelSettings.editChannelDescription')}
      action={t('common.save')}
      onAction={save}
      isBusy={isLoading}
      onClose={onClose}
    >
      <DescriptionInput value={description} onChange={setDescription} />
    </FormDialog>
  )
}

interface ArchivingProps extends EditDialogProps {
  /**
   * Runs after the channel has been archived, before the archived record is opened.
   */
  onArchived(): void
}

export function Archiving({ channel, onArchived, onClose }: ArchivingProps) {
  const { edit, isLoading } = useEditChannel()
  const { refuseIfFull } = useChannelLimits()
  const openChannel = useOpenChannel()
  const notify = useNotify()

  function archive() {
    // Asked before anything is sent. When it returns true neither callback below runs, so no
    // request is made and the dialog stays open.
    if (refuseIfFull('archive', 'archived')) return
    edit(
      channel,
      { begun: { archived: false }, wanted: { archived: true } },
      {
        // Opens the record that came back from the edit, not the channel prop, which still
        // describes the state before archiving. onClose is not called here, so whatever has to
        // close after a success is up to onArchived.
        onSuccess(archived) {
          notify.success(t('AppComponent.channelSetting.archiveChannel.success', { name: channel.name }))
          onArchived()
          openChannel(archived)
        },
        onError: () => notify.warn(t('AppComponent.channelSetting.archiveChannel.error')),
      },
    )
  }
  return (
    <ArchiveChannelDialog
      channelName={channel.name}
      onSubmit={archive}
      isBusy={isLoading}
      onClose={onClose}
    />
  )
}
