import { useEffect, useMemo, useSyncExternalStore } from 'react'

import { combineURL, silentUrlBuilder } from '../../../shared/text/urls.ts'
import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { provided } from '../../foundation/hooks/hooks.ts'
import { AppStateSessionHelper, useMember } from '../../foundation/state/state.ts'
import { useSelectedGame } from '../game-choice/game-choice.ts'
import { useSubscribedChannels } from '../shared-state/subscribed-channels.ts'
import { makeEventSocket } from './event-socket.ts'
import type { EventSocket } from './event-socket.ts'
import { makeEventsOfGame } from './subscribed-events.ts'
import type { SubscribedEvents } from './subscribed-events.ts'

interface EventLine {
  /** Null while no game is open. */
  socket: EventSocket | null
  streams: Partial<SubscribedEvents>
}

const offline: EventLine = { socket: null, streams: {} }
const neverChanges = () => () => {}

async function findAddress(wsBaseUrl: string, namespace: string): Promise<string | null> {
  const session = await AppStateSessionHelper.safeGetSession()
  // For any other address, the browser would log an error that quotes it, including the token.
  const isSocketAddress = /^wss?:$/.test(silentUrlBuilder(wsBaseUrl)?.protocol ?? '')
  if (!session || !isSocketAddress) return null
  return combineURL({
    urlString: wsBaseUrl,
    paths: `event/namespaces/${encodeURIComponent(namespace)}/ws`,
    params: { auth: session.access_token },
  })
}

function useEventLine(): EventLine {
  const { user, namespace } = useMember()
  const { userId } = user
  const { NIMBREL_WS_URL: wsBaseUrl } = useAppVars().vars
  const gameId = useSelectedGame().game?.id
  const hasGame = gameId !== undefined
  const { data: channels } = useSubscribedChannels()

  const socket = useMemo(
    () => makeEventSocket({ findAddress: () => findAddress(wsBaseUrl, namespace) }),
    [wsBaseUrl, namespace],
  )
  const events = useMemo(
    () => (gameId === undefined ? null : makeEventsOfGame(socket, gameId, userId)),
    [socket, gameId, userId],
  )
  useEffect(() => (hasGame ? socket.open() : undefined), [socket, hasGame])
  useEffect(() => events?.start(), [events])
  useEffect(
    () => events?.followChannels([...channels.distribution, ...channels.playtest].map(({ id }) => id)),
    [events, channels],
  )
  const streams = useSyncExternalStore(
    events?.subscribe ?? neverChanges,
    events?.get ?? (() => offline.streams),
  )
  return useMemo(() => ({ socket: events && socket, streams }), [events, socket, streams])
}

export const [WebSocketProvider, useWebSocketContext] = provided(useEventLine, offline)

/** The event streams of the open game. Empty while no game is open. */
export const useSubscribedEvent = (): Partial<SubscribedEvents> => useWebSocketContext().streams
