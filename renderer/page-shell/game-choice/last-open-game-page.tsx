import { useEffect, useEffectEvent } from 'react'
import { generatePath, Navigate } from 'react-router'

import type { Game } from '../../../shared/api/games/records.ts'
import { useMember } from '../../foundation/state/state.ts'
import { menus } from '../../foundation/vocabulary/hub-routes.ts'
import { GameListContentLoading, GameListError } from './game-list.tsx'
import { useGameListSystem } from './game-list-system.ts'
import { useLastOpenGame } from './last-open-games.ts'
import { useChooseGame, useGameById } from './selected-game.ts'
import { useSwitchGameContext } from './switch-game.ts'

/** Opens what the member had open last in the namespace that they have just entered. */
export function ChooseLastOpenNamespaceGamePage() {
  const { user, namespace } = useMember()
  const { data: lastOpen, isFetching } = useLastOpenGame({ namespace, userId: user.userId })
  const gameId = lastOpen?.gameId ?? ''
  const reopened = useGameById({ namespace, gameId, enabled: gameId !== '' })
  const isKnown = !isFetching && (gameId === '' || reopened.isError)
  useSelectFirstGameFlag()

  const game = reopened.data?.id === gameId ? reopened.data : null
  if (game) return <Choose game={game} />
  return isKnown ? <ChooseFromList namespace={namespace} /> : <GameListContentLoading />
}

/** Meanwhile the top bar names no game. */
function useSelectFirstGameFlag() {
  const { setIsSelectFirstGameOpen } = useSwitchGameContext()
  useEffect(() => {
    setIsSelectFirstGameOpen(true)
    return () => setIsSelectFirstGameOpen(false)
  }, [setIsSelectFirstGameOpen])
}

function ChooseFromList({ namespace }: { namespace: string }) {
  const games = useGameListSystem({ namespace, sortBy: 'name:asc' })
  const [first, second] = games.rows
  if (games.error) return <GameListError error={games.error} refreshList={games.fetchNext} />
  if (first && !second) return <Choose game={first} />
  if (games.isFetching) return <GameListContentLoading />
  return first ? (
    <Navigate to={menus.games} state={{ hasToChoose: true }} replace />
  ) : (
    <Navigate to={generatePath(`/:namespace${menus.createGame}`, { namespace })} replace />
  )
}

function Choose({ game }: { game: Game }) {
  const chooseGame = useChooseGame()
  const choose = useEffectEvent(() => void chooseGame(game))
  useEffect(() => choose(), [game.id])
  return <GameListContentLoading />
}
