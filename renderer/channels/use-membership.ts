/** Subscribes the member to a channel, and leaves it. */
import { useQueryClient } from '@tanstack/react-query'
import { generatePath, useLocation } from 'react-router'

import type { ChannelDetail } from '../../shared/api/channels/records.ts'
import type { HookError } from '../foundation/backend/backend.ts'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { useMember } from '../foundation/state/state.ts'
import { gameChannelPath, linkToChannel } from '../foundation/vocabulary/hub-routes.ts'
import type { LinkedChannel } from '../foundation/vocabulary/hub-routes.ts'
import { useJoinChannel, useUnsubscribeChannel } from '../page-shell/data/channels.ts'
import { discoveredKey } from '../page-shell/data/discovery.ts'
import { useNavigateFromHere } from '../page-shell/hooks/navigate-from-here.ts'
import { useChannelLimits } from '../page-shell/shared-state/channel-limits.ts'
import { useReadSubscribedAgain } from '../page-shell/shared-state/subscribed-channels.ts'
import { t } from '../texts/texts.ts'
import { useSubscribers } from './sharing/subscribers.ts'
import { useReadChannelAgain } from './use-read-channel-again.ts'

export function useOpenChannel() {
  const navigate = useNavigateFromHere()
  return (channel: LinkedChannel, { search = '', replace = false } = {}) => {
    const { to: pathname, state } = linkToChannel(channel)
    navigate({ pathname, search }, { replace, state })
  }
}

interface MembershipOptions {
  /** Called after leaving, to cancel downloads from the channel. */
  onLeft?(): void
}

export function useMembership({ onLeft }: MembershipOptions = {}) {
  const { namespace } = useMember()
  const { hasRoom, refuseIfFull } = useChannelLimits()
  const readSubscribedAgain = useReadSubscribedAgain()
  const readChannelAgain = useReadChannelAgain()
  const joining = useJoinChannel()
  const leaving = useUnsubscribeChannel()
  const notify = useNotify()
  const navigate = useNavigateFromHere()
  const openChannel = useOpenChannel()
  const { search } = useLocation()
  const client = useQueryClient()

  /** Reloads after an error: a colleague may have changed the channel, or only the answer was lost. */
  const lookAgain = (channel: ChannelDetail) => (failure: HookError) => {
    notify.failure(failure)
    void readChannelAgain(channel)
    void client.invalidateQueries({ queryKey: discoveredKey })
  }

  /**
   * `isElsewhere`: the member subscribes from another page than the channel's own. On its own page the address is
   * kept, so that a link's request to play or download is carried out now.
   */
  function join(channel: ChannelDetail, { isElsewhere = false } = {}): void {
    const type = channel.type === 'playtest' ? 'playtest' : 'distribution'
    const list = channel.archived && hasRoom('archived') ? 'archived' : type
    if (refuseIfFull(type === 'playtest' && !isElsewhere ? 'playtest' : 'join', list)) return
    const game = { namespace, gameId: channel.game_id }
    void joining.mutate(
      { ...game, channelId: channel.id },
      {
        onSuccess() {
          notify.success(t('AppComponent.discovery.joinChannelSuccess'))
          void readSubscribedAgain(game)
          void client.invalidateQueries({ queryKey: [...useSubscribers.key, { channelId: channel.id }] })
          // A playtest starts only when the member presses the button, so its link's request is dropped.
          const keepsAddress = channel.type !== 'playtest' && !isElsewhere
          openChannel(channel, keepsAddress ? { search, replace: true } : {})
        },
        onError: lookAgain(channel),
      },
    )
  }

  function leave(channel: ChannelDetail): void {
    const game = { namespace, gameId: channel.game_id }
    void leaving.mutate(
      { ...game, channelId: channel.id },
      {
        onSuccess() {
          onLeft?.()
          notify.success(t('AppComponent.channelSetting.leaveChannel.success', { name: channel.name }))
          void readSubscribedAgain(game)
          navigate(generatePath(gameChannelPath.discover, { gameId: game.gameId }))
        },
        onError: lookAgain(channel),
      },
    )
  }

  return { join, leave, isJoining: joining.isLoading, isLeaving: leaving.isLoading }
}
