/** Remembers the channel page that the member opened last, and opens the game there. */
import { atom, useAtom } from 'jotai'
import { useEffect } from 'react'
import { generatePath, matchPath, useLocation, useParams } from 'react-router'

import { useMember } from '../../foundation/state/state.ts'
import { gameChannelPath } from '../../foundation/vocabulary/hub-routes.ts'
import { useNavigateFromHere } from '../hooks/navigate-from-here.ts'
import { GameListContentLoading } from './game-list.tsx'
import { LastOpenNamespaceGameHelper } from './last-open-games.ts'

const pages = Object.values(gameChannelPath)

const gameOf = (address: string): string | undefined =>
  pages.flatMap((page) => matchPath(page, address)?.params.gameId ?? [])[0]

const latestSelectedChannelAtom = atom('')

/** The path of the channel page that the member opened last, or an empty string. */
export function useLatestSelectedChannel() {
  const [latestSelectedChannel, setLatestSelectedChannel] = useAtom(latestSelectedChannelAtom)
  return { latestSelectedChannel, setLatestSelectedChannel }
}

/** Stores the path of every channel page that the member opens. */
export function ChannelMemory(): null {
  const { user, namespace } = useMember()
  const { userId } = user
  const { pathname: latestSelectedChannel } = useLocation()
  const { setLatestSelectedChannel } = useLatestSelectedChannel()
  useEffect(() => {
    const gameId = gameOf(latestSelectedChannel)
    if (gameId === undefined) return
    setLatestSelectedChannel(latestSelectedChannel)
    const place = { namespace, userId, gameId, latestSelectedChannel }
    void LastOpenNamespaceGameHelper.saveNamespaceLatestSelectedChannel(place)
  }, [namespace, userId, latestSelectedChannel, setLatestSelectedChannel])
  return null
}

const knownNamespaceAtom = atom<string | null>(null)

/**
 * Returns null until the path is loaded. It is loaded only once for each namespace, because a screen may clear it when
 * the member loses access to the channel, and the stored path must not bring it back.
 */
function useLatestChannel(): string | null {
  const { user, namespace } = useMember()
  const { userId } = user
  const { latestSelectedChannel, setLatestSelectedChannel } = useLatestSelectedChannel()
  const [knownNamespace, setKnownNamespace] = useAtom(knownNamespaceAtom)
  const isKnown = knownNamespace === namespace
  useEffect(() => {
    if (isKnown) return
    void LastOpenNamespaceGameHelper.getNamespaceSelectedGame({ namespace, userId }).then((last) => {
      setLatestSelectedChannel(last?.latestSelectedChannel ?? '')
      setKnownNamespace(namespace)
    })
  }, [isKnown, namespace, userId, setLatestSelectedChannel, setKnownNamespace])
  return isKnown ? latestSelectedChannel : null
}

/**
 * Redirects from the game's address to the last channel or to the Discover page, unless the member has already opened
 * another page.
 */
export function LatestChannel() {
  const { gameId = '' } = useParams()
  const latest = useLatestChannel()
  const leadOn = useNavigateFromHere()
  useEffect(() => {
    if (latest === null) return
    const isOfGame = gameOf(latest) === gameId
    leadOn(isOfGame ? latest : generatePath(gameChannelPath.discover, { gameId }), { replace: true })
  }, [latest, gameId, leadOn])
  return <GameListContentLoading />
}
