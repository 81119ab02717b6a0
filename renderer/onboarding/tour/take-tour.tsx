import { useTask } from '../../foundation/hooks/hooks.ts'
import { useOnboardingTourStep } from '../../foundation/tour/tour.ts'
import { HelpMenuEntry } from '../../help/help.ts'
import { useSelectedGame } from '../../page-shell/game-choice/game-choice.ts'
import { t } from '../../texts/texts.ts'
import { useTakeTour } from './use-take-tour.ts'

/** Only for members with an open game and a role that has steps in the tour. */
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
