import { t } from '../../texts/texts.ts'
import {
  Button,
  Dialog,
  DialogBody,
  DialogFooter,
  DialogHeader,
  DialogStyles,
} from '../../widgets/screen/screen.ts'
import { nameOfGame } from '../plan/setup-form.ts'
import type { SetupGameFormState } from '../plan/setup-form.ts'

interface ExitGameSetupDialogProps {
  state: SetupGameFormState
  onClose(): void
  onSaveAndExit(): void
  onExitWithoutSaving(): void
  isSavingAndExit: boolean
  isExitWithoutSaving: boolean
}

export function ExitGameSetupDialog(props: ExitGameSetupDialogProps) {
  const { state, isSavingAndExit, isExitWithoutSaving } = props
  const isBlank = nameOfGame(state) === '' && state.platformList.length === 0
  return (
    <Dialog
      className={DialogStyles.narrow}
      dialogHeader={<DialogHeader title={t('game.onboarding.exitGameSetupDialog.title')} />}
      dialogBody={<DialogBody>{t('game.onboarding.exitGameSetupDialog.body')}</DialogBody>}
      dialogFooter={
        <DialogFooter>
          <Button
            isLoading={isSavingAndExit}
            disabled={isExitWithoutSaving || isBlank}
            onClick={props.onSaveAndExit}
          >
            {t('common.saveAndExit')}
          </Button>
          <Button
            buttonVariant="secondary"
            isLoading={isExitWithoutSaving}
            disabled={isSavingAndExit}
            onClick={props.onExitWithoutSaving}
          >
            {t('common.exitWithoutSaving')}
          </Button>
          <Button
            buttonVariant="text"
            disabled={isSavingAndExit || isExitWithoutSaving}
            onClick={props.onClose}
          >
            {t('common.cancel')}
          </Button>
        </DialogFooter>
      }
    />
  )
}
