import { useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { CHANNEL_NAME_MAXLENGTH } from '../../foundation/vocabulary/constants.ts'
import type { OpenGame } from '../../page-shell/frame/places.ts'
import { useCreateChannel, useJoinChannel } from '../../page-shell/data/channels.ts'
import { useHomeFeatureFlags } from '../../page-shell/data/tenant.ts'
import { useChannelManagement } from '../../page-shell/shared-state/channel-management.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog } from '../../widgets/screen/screen.ts'
import { ChannelNameInput, DescriptionInput, ExternalShareInput, VisibilityInput } from './channel-fields.tsx'
import { describeNameRefusal } from './name-refusal.ts'

interface CreateDistributionChannelDialogProps extends OpenGame {
  onClose(): void
  /** Follows the close, with the channel that is there now. */
  onSubmit(channel: ChannelDetail): void
}

export function CreateDistributionChannelDialog(props: CreateDistributionChannelDialogProps) {
  const { namespace, gameId, onClose } = props
  const [name, setName] = useState('')
  const [description, setDescription] = useState('')
  const [isPublic, setIsPublic] = useState(true)
  const [isShared, setIsShared] = useState(false)
  const { studio } = useHomeFeatureFlags()
  const { subscribedChannelPermission, setIsUnableToMoveChannel } = useChannelManagement()
  const creating = useCreateChannel()
  const follow = useFollowNewChannel(props)

  function create() {
    if (!subscribedChannelPermission.isAllowedToCreateDistribution) {
      setIsUnableToMoveChannel({ isShow: true, type: 'create' })
      onClose()
      return
    }
    const bodyParams = {
      name,
      archived: false,
      description,
      game_id: gameId,
      public: isPublic,
      type: 'distribution' as const,
      // Left out while nobody knows whether the studio shares channels at all.
      ...(studio.kelvo_connect !== undefined && { external_share: studio.kelvo_connect && isShared }),
    }
    void creating.mutate({ namespace, gameId, bodyParams }, { onSuccess: follow })
  }

  return (
    <FormDialog
      title={t('AppComponent.channel.createDistributionChannel', {
        defaultValue: 'Create a Distribution Channel',
      })}
      action={t('common.create')}
      onAction={name.trim() === '' ? undefined : create}
      isBusy={creating.isLoading}
      onClose={onClose}
    >
      <ChannelNameInput
        value={name}
        onChange={setName}
        maxLength={CHANNEL_NAME_MAXLENGTH}
        errorMessage={creating.error && describeNameRefusal(creating.error)}
      />
      <DescriptionInput value={description} onChange={setDescription} />
      <VisibilityInput isPublic={isPublic} onChange={setIsPublic} />
      {studio.kelvo_connect && <ExternalShareInput isShared={isShared} onChange={setIsShared} />}
    </FormDialog>
  )
}

/** Whoever makes a channel follows it. Should that fail, the channel is there all the same, and its page offers it. */
function useFollowNewChannel({ namespace, gameId, onClose, onSubmit }: CreateDistributionChannelDialogProps) {
  const joining = useJoinChannel()
  const { subscribedChannelByType } = useChannelManagement()
  const notify = useNotify()

  return (channel: ChannelDetail): void => {
    function finish() {
      void subscribedChannelByType.fetchData({ namespace, gameId })
      onClose()
      onSubmit(channel)
    }
    void joining.mutate(
      { namespace, gameId: channel.game_id, channelId: channel.id },
      {
        onSuccess() {
          notify.success(t('AppComponent.channel.createDistributionChannel.success', { name: channel.name }))
          finish()
        },
        onError(error) {
          notify.failure(error)
          finish()
        },
      },
    )
  }
}
