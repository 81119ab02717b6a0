import { useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { isOvertaken } from '../../foundation/backend/backend.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { CHANNEL_NAME_MAXLENGTH } from '../../foundation/vocabulary/constants.ts'
import { useChannelLimits } from '../../page-shell/shared-state/channel-limits.ts'
import { useCreatePlaytest } from '../../page-shell/data/playtests.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog } from '../../widgets/screen/screen.ts'
import { ChannelNameInput, DescriptionInput } from '../creation/channel-fields.tsx'
import { useFollowNewChannel } from '../creation/use-follow-new-channel.ts'
import { useOpenChannel } from '../use-membership.ts'
import { useReadChannelAgain } from '../use-read-channel-again.ts'
import { describeMissing } from './missing-field.ts'
import { PlaytestVisibility } from './playtest-visibility.tsx'

export interface PlaytestDialogProps {
  /** The channel whose builds the playtest uses. */
  channel: ChannelDetail
  onClose(): void
}

/** Creates a playtest that is started by hand. */
export function CreatePlaytestDialog({ channel, onClose }: PlaytestDialogProps) {
  const { namespace } = useMember()
  const [name, setName] = useState('')
  const [description, setDescription] = useState('')
  const [isNameMissing, setIsNameMissing] = useState(false)
  const { refuseIfFull } = useChannelLimits()
  const creating = useCreatePlaytest()
  const readAgain = useReadChannelAgain()
  const { follow, isFollowing } = useFollowNewChannel()
  const openChannel = useOpenChannel()
  const notify = useNotify()

  function create() {
    if (name.trim() === '') return setIsNameMissing(true)
    if (refuseIfFull('playtest', 'playtest')) return
    const gameId = channel.game_id
    const playtest = { state: 'upcoming' as const }
    const bodyParams = { description, game_id: gameId, name, public: channel.public, playtest }
    void creating.mutate(
      { namespace, channel, bodyParams },
      {
        onSuccess: finish,
        onError(failure) {
          if (isOvertaken(failure)) notify.failure(failure)
          void readAgain(channel)
        },
      },
    )
  }

  function finish(playtest: ChannelDetail) {
    follow(playtest, {
      onFollowed: () => notify.success(describeCreated(playtest.name), CREATED_MS),
      onEnd() {
        openChannel(playtest)
        onClose()
      },
    })
  }

  const refusal = creating.error && !isOvertaken(creating.error) ? creating.error.message : null
  const nameError = isNameMissing ? describeMissing('channelName') : refusal
  return (
    <FormDialog
      title={t('createPlaytestDialog.title')}
      action={t('common.create')}
      onAction={create}
      // By then the channel exists, and another press would create a second one.
      isBusy={creating.isLoading || isFollowing}
      onClose={onClose}
    >
      <PlaytestVisibility channel={channel} />
      <ChannelNameInput
        value={name}
        onChange={(text) => {
          setName(text)
          if (text) setIsNameMissing(false)
        }}
        maxLength={CHANNEL_NAME_MAXLENGTH}
        errorMessage={nameError ?? null}
      />
      <DescriptionInput value={description} onChange={setDescription} />
    </FormDialog>
  )
}

export const CREATED_MS = 1000

export const describeCreated = (name: string): string =>
  t('createPlaytestDialog.toast.channelCreated', { channelName: `"${name}"` })
