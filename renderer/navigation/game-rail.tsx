import { useSelectedGame } from '../page-shell/game-choice/game-choice.ts'
import { WhatsNewRedirectButton } from '../widgets/screen/screen.ts'
import { ParentsMenu } from './parents-menu.tsx'
import { Rail, RailRule } from './rail.tsx'

/** The rail for members of a single studio, with the top menu of their game. */
export function GameRail() {
  const { game } = useSelectedGame()
  return (
    <Rail
      foot={
        <>
          <WhatsNewRedirectButton isShowText={false} />
          <RailRule />
        </>
      }
    >
      {game && <ParentsMenu gameId={game.id} />}
    </Rail>
  )
}
