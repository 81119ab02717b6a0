import { useEffect } from 'react'
import { generatePath, Navigate, useParams } from 'react-router'

import type { Game } from '../../../shared/api/games/records.ts'
import { useMember } from '../../foundation/state/state.ts'
import { menus } from '../../foundation/vocabulary/hub-routes.ts'
import { useOnboardingInfo } from '../data/onboarding.ts'
import { ChosenGame } from './chosen-game.tsx'
import { GameListContentLoading, GameListError } from './game-list.tsx'
import { useGameListSystem } from './game-list-system.ts'
import { useLastOpenGame } from './last-open-games.ts'
import { useGameById } from './selected-game.ts'
import { useSwitchGameContext } from './switch-game.ts'

/** Opens the game that the member last had open in the address's namespace, once the session has moved there. */
export function ChooseLastOpenNamespaceGamePage() {
  const hasEntered = useParams().namespace === useMember().namespace
  useSelectFirstGameFlag()
  return hasEntered ? <LastOpenGame /> : <GameListContentLoading />
}

function LastOpenGame() {
  const { user, namespace } = useMember()
  const { isLoading, isNeedShowTour } = useOnboardingInfo({ namespace })
  const lastOpen = useLastOpenGame({ namespace, userId: user.userId })
  const isKnown = !isLoading && !lastOpen.isFetching
  // The tour needs the demo game instead.
  const gameId = (isKnown && !isNeedShowTour && lastOpen.data?.gameId) || ''
  const reopened = useGameById({ namespace, gameId, enabled: gameId !== '' })

  // The game may have been deleted since.
  const isThere = reopened.isSuccess && !reopened.isFetching && reopened.data.id === gameId
  if (gameId && isThere) return <ChosenGame game={reopened.data} />
  const hasToChoose = isKnown && (gameId === '' || reopened.isError)
  return hasToChoose ? <ChooseFromList hasTour={isNeedShowTour} /> : <GameListContentLoading />
}

/** Hides the game's name in the top bar while this page is open. */
function useSelectFirstGameFlag() {
  const { setIsSelectFirstGameOpen } = useSwitchGameContext()
  useEffect(() => {
    setIsSelectFirstGameOpen(true)
    return () => setIsSelectFirstGameOpen(false)
  }, [setIsSelectFirstGameOpen])
}

const DEMO_GAME = 'quarkfall'

/** Returns null when the member has to choose. */
function chooseForMember(games: readonly Game[], hasTour: boolean): Game | null {
  const demo = hasTour && games.find(({ name }) => name.toLowerCase() === DEMO_GAME)
  return demo || (games.length === 1 ? games[0]! : null)
}

function ChooseFromList({ hasTour }: { hasTour: boolean }) {
  const { namespace } = useMember()
  const games = useGameListSystem({ namespace, sortBy: 'name:asc' })
  const game = chooseForMember(games.rows, hasTour)
  if (games.error) return <GameListError error={games.error} refreshList={games.fetchNext} />
  if (game) return <ChosenGame game={game} />
  if (games.isFetching) return <GameListContentLoading />
  return games.rows.length > 0 ? (
    <Navigate to={menus.games} state={{ hasToChoose: true }} replace />
  ) : (
    <Navigate to={generatePath(`/:namespace${menus.createGame}`, { namespace })} replace />
  )
}
