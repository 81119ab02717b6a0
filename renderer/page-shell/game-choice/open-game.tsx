import { useEffect } from 'react'
import { Outlet, useParams } from 'react-router'

import { useMember } from '../../foundation/state/state.ts'
import { CommonError } from '../../widgets/corelib/common-error.tsx'
import { PageContent } from '../frame/layout.tsx'
import { GameListContentLoading } from './game-list.tsx'
import { useGameById, useKeepGame, useSelectedGame } from './selected-game.ts'

/** The pages of the game that the address names. It wins over the game that the member had chosen before. */
export function OpenGame() {
  const { gameId = '' } = useParams()
  const { namespace } = useMember()
  const { game, isPending } = useSelectedGame()
  const isOpen = game?.id === gameId
  const { data, error } = useGameById({ namespace, gameId, enabled: !isPending && !isOpen })
  const keepGame = useKeepGame()
  useEffect(() => {
    if (!isOpen && data?.id === gameId) void keepGame(data)
  }, [isOpen, data, gameId, keepGame])

  if (isOpen) {
    return (
      <PageContent>
        <Outlet />
      </PageContent>
    )
  }
  return error ? <CommonError error={error.error} label="Game" /> : <GameListContentLoading />
}
