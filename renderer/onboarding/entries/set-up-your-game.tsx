import { HelpMenuEntry } from '../../help/help.ts'
import { ArrowRightIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { ThreeDotsLoading } from '../../widgets/screen/screen.ts'
import { useUnfinishedSetupGame } from './use-unfinished-setup-game.ts'

interface SetUpYourGameProps {
  namespace: string
  onClose(): void
}

/** The menu goes first: it lies over the question that may follow. */
export function SetUpYourGame({ namespace, onClose }: SetUpYourGameProps) {
  const { onClickSetup, isLoading } = useUnfinishedSetupGame({ namespace })
  return (
    <HelpMenuEntry
      isDisabled={isLoading}
      icon={isLoading ? <ThreeDotsLoading /> : <ArrowRightIcon size={16} />}
      onClick={() => {
        onClose()
        onClickSetup()
      }}
    >
      {t('AppComponent.sidebar.helpMenu.setUpYourGame')}
    </HelpMenuEntry>
  )
}
