import { useCallback, useLayoutEffect } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useChannelSubscriberCount } from '../../page-shell/data/channels.ts'

/** Counts again when the member subscribes or leaves. */
export function useSubscriberCount({ game_id: gameId, id: channelId }: ChannelDetail, isSubscribed: boolean) {
  const { namespace } = useMember()
  const { data, isFetching, fetchData } = useChannelSubscriberCount()
  const readAgain = useCallback(
    () => void fetchData({ namespace, gameId, channelId }, { keepsData: true, anew: true }),
    [fetchData, namespace, gameId, channelId],
  )
  useLayoutEffect(readAgain, [readAgain, isSubscribed])
  return { total: data?.total_data ?? null, isFetching: isFetching && !data, readAgain }
}
