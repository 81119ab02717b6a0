import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useRef } from 'react'

import { useMember } from '../foundation/state/state.ts'
import { useChannelDetail } from '../page-shell/data/channels.ts'
import { useSubscribedEvent } from '../page-shell/events/events.ts'
import { useSelectedGame } from '../page-shell/game-choice/game-choice.ts'
import { useReadSubscribedAgain } from '../page-shell/shared-state/subscribed-channels.ts'

/** When a playtest has last gone on. Null while nobody can tell. */
function useNewestTime(): number | null {
  const { playtestEvent: stream } = useSubscribedEvent()
  if (!stream?.isSubscribed || stream.isLoading) return null
  const told = [...stream.messages, ...(stream.messageHistories?.data ?? [])]
  return Math.max(0, ...told.map(({ time }) => Date.parse(time) || 0))
}

/**
 * Others start and stop playtests too. The page of one and the sidebar follow as soon as the studio tells, and also
 * learn what has happened while the hub had no connection.
 */
export function PlaytestNews(): null {
  const newest = useNewestTime()
  const known = useRef<number | null>(null)
  const { namespace } = useMember()
  const gameId = useSelectedGame().game?.id
  const readSubscribedAgain = useReadSubscribedAgain()
  const client = useQueryClient()
  const follow = useEffectEvent((time: number) => {
    const isNews = known.current !== null && time > known.current
    known.current = time
    if (!isNews || !gameId) return
    void client.invalidateQueries({ queryKey: useChannelDetail.key })
    void readSubscribedAgain({ namespace, gameId })
  })
  useEffect(() => {
    if (newest !== null) follow(newest)
  }, [newest])
  return null
}
