import { useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import type { GameKey } from '../../foundation/backend/backend.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { CHANNEL_NAME_MAXLENGTH } from '../../foundation/vocabulary/constants.ts'
import { useCreateChannel } from '../../page-shell/data/channels.ts'
import { useHomeFeatureFlags } from '../../page-shell/data/tenant.ts'
import { useChannelLimits } from '../../page-shell/shared-state/channel-limits.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog } from '../../widgets/screen/screen.ts'
import { ChannelNameInput, DescriptionInput, ExternalShareInput, VisibilityInput } from './channel-fields.tsx'
import { describeNameRefusal } from './name-refusal.ts'
import { useFollowNewChannel } from './use-follow-new-channel.ts'

interface CreateDistributionChannelDialogProps extends GameKey {
  onClose(): void
  /** Called after `onClose`, with the new channel. */
  onSubmit(channel: ChannelDetail): void
}

export function CreateDistributionChannelDialog(props: CreateDistributionChannelDialogProps) {
  const { namespace, gameId, onClose, onSubmit } = props
  const [name, setName] = useState('')
  const [description, setDescription] = useState('')
  const [isPublic, setIsPublic] = useState(true)
  const [isShared, setIsShared] = useState(false)
  const { studio } = useHomeFeatureFlags()
  const { refuseIfFull } = useChannelLimits()
  const creating = useCreateChannel()
  const { follow, isFollowing } = useFollowNewChannel()
  const notify = useNotify()

  function create() {
    if (refuseIfFull('create', 'distribution')) return onClose()
    const bodyParams = {
      name,
      archived: false,
      description,
      game_id: gameId,
      public: isPublic,
      type: 'distribution' as const,
      // Left out while it is unknown whether the studio can share channels.
      ...(studio.kelvo_connect !== undefined && { external_share: studio.kelvo_connect && isShared }),
    }
    function finish(channel: ChannelDetail) {
      onClose()
      onSubmit(channel)
    }
    const onSuccess = (channel: ChannelDetail) =>
      follow(channel, {
        onFollowed: () =>
          notify.success(t('AppComponent.channel.createDistributionChannel.success', { name: channel.name })),
        onEnd: () => finish(channel),
      })
    void creating.mutate({ namespace, gameId, bodyParams }, { onSuccess })
  }

  return (
    <FormDialog
      title={t('AppComponent.channel.createDistributionChannel')}
      action={t('common.create')}
      onAction={name.trim() === '' ? undefined : create}
      // By then the channel exists, and another press would create a second one.
      isBusy={creating.isLoading || isFollowing}
      onClose={onClose}
    >
      <ChannelNameInput
        value={name}
        onChange={setName}
        maxLength={CHANNEL_NAME_MAXLENGTH}
        tooltip={t('AppComponent.channel.input.channelName.tooltip')}
        errorMessage={creating.error && describeNameRefusal(creating.error)}
      />
      <DescriptionInput value={description} onChange={setDescription} />
      <VisibilityInput isPublic={isPublic} onChange={setIsPublic} />
      {studio.kelvo_connect && <ExternalShareInput isShared={isShared} onChange={setIsShared} />}
    </FormDialog>
  )
}
