import { t } from '../../texts/texts.ts'
import { Button, Dialog, DialogBody, DialogFooter, DialogHeader } from '../../widgets/screen/screen.ts'
import { useUnfinishedSetupGame } from './use-unfinished-setup-game.ts'

interface UnfinishedSetupGameDialogProps {
  onClose(): void
  onContinueSetup(): void
  onStartNewSetup(): void
  isLoadingContinueSetup: boolean
  isLoadingStartNewSetup: boolean
}

export function UnfinishedSetupGameDialog(props: UnfinishedSetupGameDialogProps) {
  const { isLoadingContinueSetup: isContinuing, isLoadingStartNewSetup: isStarting } = props
  return (
    <Dialog
      dialogHeader={
        <DialogHeader title={t('game.onboarding.unfinishedSetupGame.title')} withLineSeparator={false} />
      }
      dialogBody={<DialogBody>{t('game.onboarding.unfinishedSetupGame.body')}</DialogBody>}
      dialogFooter={
        <DialogFooter>
          <Button isLoading={isContinuing} disabled={isStarting} onClick={props.onContinueSetup}>
            {t('game.onboarding.unfinishedSetupGame.continueSetup')}
          </Button>
          <Button
            buttonVariant="secondary"
            isLoading={isStarting}
            disabled={isContinuing}
            onClick={props.onStartNewSetup}
          >
            {t('game.onboarding.unfinishedSetupGame.startNewSetup')}
          </Button>
          <Button buttonVariant="text" disabled={isContinuing || isStarting} onClick={props.onClose}>
            {t('common.cancel')}
          </Button>
        </DialogFooter>
      }
    />
  )
}

/**
 * Rendered in the frame, so that the question stays open when the menu or dialog in which the member clicked closes.
 */
export function UnfinishedSetupQuestion({ namespace }: { namespace: string }) {
  const entry = useUnfinishedSetupGame({ namespace })
  if (!entry.isShowUnfinisedSetupGameDialog) return null
  return <UnfinishedSetupGameDialog {...entry} onClose={entry.onCloseUnfinishedSetupGameDialog} />
}
