/** Unarchives and deletes archived channels. */
import { generatePath } from 'react-router'

import { CHANNEL_HAS_SCHEDULE } from '../../shared/api/channels/records.ts'
import type { ChannelDetail } from '../../shared/api/channels/records.ts'
import { extractServiceErrorCode } from '../../shared/request/backend-error.ts'
import { describeChange, isOvertaken } from '../foundation/backend/backend.ts'
import type { HookError } from '../foundation/backend/backend.ts'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { useMember } from '../foundation/state/state.ts'
import { gameChannelPath } from '../foundation/vocabulary/hub-routes.ts'
import { useDeleteChannel } from '../page-shell/data/channels.ts'
import { useNavigateFromHere } from '../page-shell/hooks/navigate-from-here.ts'
import { useChannelLimits } from '../page-shell/shared-state/channel-limits.ts'
import { t } from '../texts/texts.ts'
import { useEditChannel } from './use-edit-channel.ts'
import { useOpenChannel } from './use-membership.ts'
import { useReadChannelAgain } from './use-read-channel-again.ts'

const messages = {
  distribution: {
    unarchived: t('AppComponent.distribution.channel.unarchived').trim(),
    notUnarchived: t('AppComponent.distribution.channel.unarchivedError'),
    deleted: () => t('AppComponent.distribution.channel.deleted.toast.success'),
  },
  playtest: {
    unarchived: t('playtestPage.toastMessage.unarchived'),
    notUnarchived: 'Failed to unarchive playtest',
    deleted: (channelName: string) => t('AppComponent.distribution.channel.deleted', { channelName }),
  },
}
const messagesOf = ({ type }: ChannelDetail) => messages[type === 'playtest' ? 'playtest' : 'distribution']

function describeRefusal(failure: HookError, channelName: string): string {
  if (extractServiceErrorCode(failure.error) === CHANNEL_HAS_SCHEDULE)
    return t('AppComponent.distribution.channel.delete.toast.scheduleChannelDeletion', { channelName })
  return describeChange(failure) ?? t('AppComponent.distribution.channel.delete.toast.failed')
}

export function useArchivedChannel() {
  const { namespace } = useMember()
  const { refuseIfFull } = useChannelLimits()
  const readAgain = useReadChannelAgain()
  const editing = useEditChannel()
  const deleting = useDeleteChannel()
  const notify = useNotify()
  const navigate = useNavigateFromHere()
  const openChannel = useOpenChannel()

  function unarchive(channel: ChannelDetail): void {
    // Playtests have no limit here.
    if (channel.type !== 'playtest' && refuseIfFull('unarchive', 'distribution')) return
    editing.edit(
      channel,
      { begun: { archived: true }, wanted: { archived: false } },
      {
        onSuccess(changed) {
          notify.success(messagesOf(channel).unarchived)
          openChannel(changed)
        },
        onError: () => notify.warn(messagesOf(channel).notUnarchived),
      },
    )
  }

  /** `onChanged` is called if a colleague has changed the channel, so that the member has to look at it again. */
  function remove(channel: ChannelDetail, onChanged: () => void): void {
    const { id: channelId, game_id: gameId, name } = channel
    void deleting.mutate(
      { namespace, gameId, channelId, name },
      {
        onSuccess() {
          notify.success(messagesOf(channel).deleted(channel.name))
          void readAgain(channel)
          navigate(generatePath(gameChannelPath.discover, { gameId }))
        },
        onError(failure) {
          notify.warn(describeRefusal(failure, name))
          if (!isOvertaken(failure)) return
          void readAgain(channel)
          onChanged()
        },
      },
    )
  }

  return { unarchive, remove, isUnarchiving: editing.isLoading, isDeleting: deleting.isLoading }
}
