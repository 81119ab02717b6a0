import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useJoinChannel } from '../../page-shell/data/channels.ts'
import { useReadSubscribedAgain } from '../../page-shell/shared-state/subscribed-channels.ts'

interface Following {
  onFollowed(): void
  /** Follows in either case. */
  onEnd(): void
}

/** Whoever makes a channel follows it. Should that fail, the channel is there all the same, and its page offers it. */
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
