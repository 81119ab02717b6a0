import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useJoinChannel } from '../../page-shell/data/channels.ts'
import { useReadSubscribedAgain } from '../../page-shell/shared-state/subscribed-channels.ts'

interface Following {
  onFollowed(): void
  /** Called in either case, after `onFollowed`. */
  onEnd(): void
}

/**
 * Subscribes the member to a channel that they have just created. If that fails, the channel still exists, and its
 * page offers to subscribe.
 */
export function useFollowNewChannel() {
  const { namespace } = useMember()
  const joining = useJoinChannel()
  const readSubscribedAgain = useReadSubscribedAgain()
  const notify = useNotify()

  function follow({ id: channelId, game_id: gameId }: ChannelDetail, { onFollowed, onEnd }: Following): void {
    function finish() {
      void readSubscribedAgain({ namespace, gameId })
      onEnd()
    }
    void joining.mutate(
      { namespace, gameId, channelId },
      {
        onSuccess() {
          onFollowed()
          finish()
        },
        onError(error) {
          notify.failure(error)
          finish()
        },
      },
    )
  }
  return { follow, isFollowing: joining.isLoading }
}
