import { focusManager, useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useRef } from 'react'

import type { Channel } from '../../shared/api/channels/records.ts'
import { repeat, systemClock } from '../../shared/core/clock.ts'
import { isLeft } from '../../shared/core/result.ts'
import { useAPIAsyncParamContextNonAborting } from '../foundation/bridge/api-async-param.tsx'
import { useMember } from '../foundation/state/state.ts'
import { useChannelDetail } from '../page-shell/data/channels.ts'
import { useSubscribedEvent } from '../page-shell/events/events.ts'
import { useSelectedGame } from '../page-shell/game-choice/game-choice.ts'
import {
  fetchFollowed,
  useReadSubscribedAgain,
  useSubscribedChannels,
} from '../page-shell/shared-state/subscribed-channels.ts'

/** When a playtest last changed its state. Null until the events have loaded. */
function useNewestTime(): number | null {
  const { playtestEvent: stream } = useSubscribedEvent()
  if (!stream?.isSubscribed || stream.isLoading) return null
  const told = [...stream.messages, ...(stream.messageHistories?.data ?? [])]
  return Math.max(0, ...told.map(({ time }) => Date.parse(time) || 0))
}

const LOOK_EVERY_MS = 60_000

/**
 * The studio creates a new channel for each playtest of a series and subscribes its members. There is no event for
 * that, since a hub only gets the events of channels that it knows. So we poll the playtests, but reload all lists
 * only for a new channel: each reload shows as loading on the channel's page.
 */
function useNewChannelPolling(): void {
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const { namespace } = useMember()
  const gameId = useSelectedGame().game?.id
  const { data, isLoading } = useSubscribedChannels()
  const readSubscribedAgain = useReadSubscribedAgain()
  const look = useEffectEvent(async () => {
    if (!gameId || isLoading || !focusManager.isFocused()) return
    const game = { namespace, gameId }
    const playtests = await fetchFollowed({ ...game, apiAsyncParam, type: 'playtest', archived: false })
    const isKnown = ({ id }: Channel) => data.playtest.some((known) => known.id === id)
    if (!isLeft(playtests) && !playtests.right.every(isKnown)) await readSubscribedAgain(game)
  })
  useEffect(() => repeat(systemClock, LOOK_EVERY_MS, () => look()), [])
}

/** All subscribers get the event at the same moment, so a random pause spreads their requests. */
const LONGEST_PAUSE_MS = 2000

/**
 * Reloads the open playtest and the sidebar when a colleague starts or stops a playtest. This also catches up on
 * events that the hub missed while it was offline.
 */
export function PlaytestNews(): null {
  useNewChannelPolling()
  const newest = useNewestTime()
  const known = useRef<number | null>(null)
  const { namespace } = useMember()
  const gameId = useSelectedGame().game?.id
  const readSubscribedAgain = useReadSubscribedAgain()
  const client = useQueryClient()
  const readAgain = useEffectEvent(() => {
    known.current = newest
    if (!gameId) return
    void client.invalidateQueries({ queryKey: useChannelDetail.key })
    void readSubscribedAgain({ namespace, gameId })
  })
  useEffect(() => {
    if (newest === null) return undefined
    known.current ??= newest
    if (newest <= known.current) return undefined
    return systemClock.after(Math.random() * LONGEST_PAUSE_MS, () => readAgain())
  }, [newest])
  return null
}
