import { useTask } from '../../foundation/hooks/hooks.ts'
import { useOnboardingTourStep } from '../../foundation/tour/tour.ts'
import { HelpMenuEntry } from '../../help/help.ts'
import { useSelectedGame } from '../../page-shell/game-choice/game-choice.ts'
import { t } from '../../texts/texts.ts'
import { useTakeTour } from './use-take-tour.ts'

/** For members who have a game to be led around, and roles for which there is something to show. */
export function TakeTour({ onClose }: { onClose(): void }) {
  const { game } = useSelectedGame()
  const { totalTourStep } = useOnboardingTourStep()
  const { isBusy, run } = useTask()
  const takeTour = useTakeTour()
  if (!game || totalTourStep === 0) return null
  return (
    <HelpMenuEntry isBusy={isBusy} onClick={() => run(async () => (await takeTour(game.id)) && onClose())}>
      {t('AppComponent.sidebar.helpMenu.takeTourBtn')}
    </HelpMenuEntry>
  )
}
