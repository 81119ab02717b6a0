import { Suspense, use, useEffect, useState } from 'react'
import { Outlet, useNavigate, useParams } from 'react-router'

import { useGameConfigState, useMember } from '../../foundation/state/state.ts'
import { menus } from '../../foundation/vocabulary/hub-routes.ts'
import { t } from '../../texts/texts.ts'
import { Button, FailedState } from '../../widgets/screen/screen.ts'
import { useGameConfig } from '../data/games.ts'
import { PageContent } from '../frame/layout.tsx'
import { PagePartsContext } from '../page-feature.tsx'
import { GameListContentLoading } from './game-list.tsx'
import { useGameById, useGameToReopen, useKeepGame, useRenewGame, useSelectedGame } from './selected-game.ts'

/** The pages of the game that the address names. It wins over the game that the member had chosen before. */
export function OpenGame() {
  const { gameId = '' } = useParams()
  const { user, namespace } = useMember()
  const { game, isPending } = useSelectedGame()
  const isOpen = game?.id === gameId
  const [openedId, setOpenedId] = useState<string | null>(null)
  if (isOpen && openedId !== gameId) setOpenedId(gameId)
  // Once it was open, another one is chosen only by the member, who is about to leave this address.
  const isWanted = !isPending && !isOpen && openedId !== gameId
  const { data, error, refetch } = useGameById({ namespace, gameId, enabled: isWanted })
  useRenewGame(useGameToReopen({ namespace, userId: user.userId, enabled: isOpen }).data)
  const keepGame = useKeepGame()
  useEffect(() => {
    if (isWanted && data?.id === gameId) void keepGame(data)
  }, [isWanted, data, gameId, keepGame])

  if (isOpen) {
    return (
      <>
        <GameWorkers />
        <GameConfig namespace={namespace} gameId={gameId} />
        <PageContent>
          <Outlet />
        </PageContent>
      </>
    )
  }
  if (!isWanted || !error) return <GameListContentLoading />
  return (
    <FailedState error={error.error} label="Game" onRefresh={() => void refetch()} action={<ToAllGames />} />
  )
}

/** The address may be one of another studio, or of a game that is gone. */
function ToAllGames() {
  const navigate = useNavigate()
  return (
    <Button buttonSize="small" onClick={() => void navigate(menus.games)}>
      {t('Game.GameList.chooseGame')}
    </Button>
  )
}

/** Hundreds of cards read the game's switches, so they are asked for here, once. */
function GameConfig({ namespace, gameId }: { namespace: string; gameId: string }) {
  const { data, isPlaceholderData } = useGameConfig({ namespace, gameId })
  const [, setGameConfig] = useGameConfigState()
  // Another game's switches must never count for this one.
  const config = isPlaceholderData ? null : (data ?? null)
  useEffect(() => setGameConfig(config), [config, setGameConfig])
  return null
}

function GameWorkers() {
  const { features } = use(PagePartsContext)
  const workers = features.flatMap(({ gameWorkers = [] }) => gameWorkers)
  // Their list is the same for the page's whole life.
  // oxlint-disable-next-line react/no-array-index-key
  return (
    <Suspense>
      {workers.map((Worker, at) => (
        <Worker key={at} />
      ))}
    </Suspense>
  )
}
