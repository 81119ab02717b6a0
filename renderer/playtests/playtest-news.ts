import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent } from 'react'

import { useMember } from '../foundation/state/state.ts'
import { useChannelDetail } from '../page-shell/data/channels.ts'
import { useSubscribedEvent } from '../page-shell/events/events.ts'
import { useSelectedGame } from '../page-shell/game-choice/game-choice.ts'
import { useSubscribedChannels } from '../page-shell/shared-state/subscribed-channels.ts'

/** Others start and stop playtests too. The page of one and the sidebar follow as soon as the studio tells. */
export function PlaytestNews(): null {
  const { playtestEvent } = useSubscribedEvent()
  const newest = playtestEvent?.messages.at(-1)?.id
  const { namespace } = useMember()
  const gameId = useSelectedGame().game?.id
  const { fetchData } = useSubscribedChannels()
  const client = useQueryClient()
  const readAgain = useEffectEvent(() => {
    if (!gameId) return
    void client.invalidateQueries({ queryKey: useChannelDetail.key })
    void fetchData({ namespace, gameId })
  })
  useEffect(() => {
    if (newest) readAgain()
  }, [newest])
  return null
}
