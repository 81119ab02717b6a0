import { Suspense, use, useEffect } from 'react'
import { Outlet, useNavigate, useParams } from 'react-router'

import { useGameConfigState, useMember } from '../../foundation/state/state.ts'
import { menus } from '../../foundation/vocabulary/hub-routes.ts'
import { t } from '../../texts/texts.ts'
import { Button, FailedState } from '../../widgets/screen/screen.ts'
import { useGameConfig } from '../data/games.ts'
import { PageContent } from '../frame/layout.tsx'
import { PagePartsContext } from '../page-feature.tsx'
import { GameListContentLoading } from './game-list.tsx'
import { useGameOfAddress } from './use-game-of-address.ts'

/** The pages of the game that the address names. It wins over the game that the member had chosen before. */
export function OpenGame() {
  const { gameId = '' } = useParams()
  const { isOpen, error, refetch } = useGameOfAddress(gameId)

  if (isOpen) {
    return (
      <>
        <GameWorkers />
        <GameConfig gameId={gameId} />
        <PageContent>
          <Outlet />
        </PageContent>
      </>
    )
  }
  if (!error) return <GameListContentLoading />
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
function GameConfig({ gameId }: { gameId: string }) {
  const { namespace } = useMember()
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
