/** What an administrator does with a channel that is archived. */
import { generatePath } from 'react-router'

import { CHANNEL_HAS_SCHEDULE } from '../../shared/api/channels/records.ts'
import type { ChannelDetail } from '../../shared/api/channels/records.ts'
import { extractServiceErrorCode } from '../../shared/request/backend-error.ts'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { useMember } from '../foundation/state/state.ts'
import { gameChannelPath } from '../foundation/vocabulary/hub-routes.ts'
import { useDeleteChannel } from '../page-shell/data/channels.ts'
import { useNavigateFromHere } from '../page-shell/hooks/navigate-from-here.ts'
import { useChannelLimits } from '../page-shell/shared-state/channel-limits.ts'
import { useReadSubscribedAgain } from '../page-shell/shared-state/subscribed-channels.ts'
import { t } from '../texts/texts.ts'
import { useEditChannel } from './use-edit-channel.ts'
import { useOpenChannel } from './use-membership.ts'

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

export function useArchivedChannel() {
  const { namespace } = useMember()
  const { refuseIfFull } = useChannelLimits()
  const readSubscribedAgain = useReadSubscribedAgain()
  const editing = useEditChannel()
  const deleting = useDeleteChannel()
  const notify = useNotify()
  const navigate = useNavigateFromHere()
  const openChannel = useOpenChannel()

  function unarchive(channel: ChannelDetail): void {
    // Playtests come back however many the member follows.
    if (channel.type !== 'playtest' && refuseIfFull('unarchive', 'distribution')) return
    editing.edit(
      channel,
      { archived: false },
      {
        onSuccess(changed) {
          notify.success(messagesOf(channel).unarchived)
          void readSubscribedAgain({ namespace, gameId: channel.game_id })
          openChannel(changed)
        },
        onError: () => notify.warn(messagesOf(channel).notUnarchived),
      },
    )
  }

  function remove(channel: ChannelDetail): void {
    const game = { namespace, gameId: channel.game_id }
    void deleting.mutate(
      { ...game, channelId: channel.id },
      {
        onSuccess() {
          notify.success(messagesOf(channel).deleted(channel.name))
          void readSubscribedAgain(game)
          navigate(generatePath(gameChannelPath.discover, { gameId: game.gameId }))
        },
        onError: ({ error }) =>
          notify.warn(
            extractServiceErrorCode(error) === CHANNEL_HAS_SCHEDULE
              ? t('AppComponent.distribution.channel.delete.toast.scheduleChannelDeletion', {
                  channelName: channel.name,
                })
              : t('AppComponent.distribution.channel.delete.toast.failed'),
          ),
      },
    )
  }

  return { unarchive, remove, isUnarchiving: editing.isLoading, isDeleting: deleting.isLoading }
}
