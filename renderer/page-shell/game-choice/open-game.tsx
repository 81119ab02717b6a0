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

/** The pages of the game in the address, which becomes the member's game even if they had chosen another one. */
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

/** A way out when the address belongs to another studio or a deleted game. */
function ToAllGames() {
  const navigate = useNavigate()
  return (
    <Button buttonSize="small" onClick={() => void navigate(menus.games)}>
      {t('Game.GameList.chooseGame')}
    </Button>
  )
}

/** Loads the game's settings once for the hundreds of cards that read them. */
function GameConfig({ gameId }: { gameId: string }) {
  const { namespace } = useMember()
  const { data, isPlaceholderData } = useGameConfig({ namespace, gameId })
  const [, setGameConfig] = useGameConfigState()
  // Placeholder data belongs to the game that was open before.
  const config = isPlaceholderData ? null : (data ?? null)
  useEffect(() => setGameConfig(config), [config, setGameConfig])
  return null
}

function GameWorkers() {
  const { features } = use(PagePartsContext)
  const workers = features.flatMap(({ gameWorkers = [] }) => gameWorkers)
  // The index is a stable key here, because the list never changes.
  // oxlint-disable-next-line react/no-array-index-key
  return (
    <Suspense>
      {workers.map((Worker, at) => (
        <Worker key={at} />
      ))}
    </Suspense>
  )
}
