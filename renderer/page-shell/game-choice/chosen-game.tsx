import { useEffect, useEffectEvent } from 'react'

import type { Game } from '../../../shared/api/games/records.ts'
import { GameListContentLoading } from './game-list.tsx'
import { useChooseGame } from './selected-game.ts'

/** Chooses a game as if the member had clicked it. */
export function ChosenGame({ game, onOpen }: { game: Game; onOpen?(): void }) {
  const chooseGame = useChooseGame()
  const choose = useEffectEvent(() => void chooseGame(game).then(onOpen))
  useEffect(() => choose(), [game.id])
  return <GameListContentLoading />
}
