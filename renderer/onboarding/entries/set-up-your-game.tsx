import { HelpMenuEntry } from '../../help/help.ts'
import { t } from '../../texts/texts.ts'
import { useUnfinishedSetupGame } from './use-unfinished-setup-game.ts'

interface SetUpYourGameProps {
  namespace: string
  onClose(): void
}

/** Closes the menu first, which would cover the question that may follow. */
export function SetUpYourGame({ namespace, onClose }: SetUpYourGameProps) {
  const { onClickSetup, isLoading } = useUnfinishedSetupGame({ namespace })
  return (
    <HelpMenuEntry
      isBusy={isLoading}
      onClick={() => {
        onClose()
        onClickSetup()
      }}
    >
      {t('AppComponent.sidebar.helpMenu.setUpYourGame')}
    </HelpMenuEntry>
  )
}
