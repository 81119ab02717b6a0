/** A game opens where the member was last among its channels. */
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

/** The path of the channel page that the member opened last, or an empty text. */
export function useLatestSelectedChannel() {
  const [latestSelectedChannel, setLatestSelectedChannel] = useAtom(latestSelectedChannelAtom)
  return { latestSelectedChannel, setLatestSelectedChannel }
}

/** Whichever page of the channels is open is the one to come back to. */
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

/** Null until it is known. A channel that the member has lost since is forgotten here, and must stay so. */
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
 * Leads from the game's address to one of its channels, or to the page where members find some. Whoever has pressed
 * something in the sidebar meanwhile gets that.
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
