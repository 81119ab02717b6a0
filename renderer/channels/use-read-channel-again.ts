import { useQueryClient } from '@tanstack/react-query'
import { useCallback } from 'react'

import type { ChannelDetail } from '../../shared/api/channels/records.ts'
import { useMember } from '../foundation/state/state.ts'
import { useChannelDetail } from '../page-shell/data/channels.ts'
import { useReadSubscribedAgain } from '../page-shell/shared-state/subscribed-channels.ts'

/** Reloads a channel's record and the member's subscriptions, without a loading state on the page. */
export function useReadChannelAgain() {
  const { namespace } = useMember()
  const client = useQueryClient()
  const readSubscribedAgain = useReadSubscribedAgain()
  return useCallback(
    async ({ id: channelId, game_id: gameId }: Pick<ChannelDetail, 'id' | 'game_id'>): Promise<void> => {
      await Promise.all([
        client.invalidateQueries({ queryKey: [...useChannelDetail.key, { channelId }] }),
        readSubscribedAgain({ namespace, gameId }),
      ])
    },
    [client, namespace, readSubscribedAgain],
  )
}
