import clsx from 'clsx'

import { WarningOutlineIcon } from '../../icons/app/app-icons.ts'
import { t } from '../../texts/texts.ts'
import { Button, Spinner } from '../../widgets/screen/screen.ts'
import styles from './setup-game-wizard-progress.module.css'

interface SetupGameWizardProgressProps {
  isLoading: boolean
  errorMessage: string
  onCancel(): void
  onRetry(): void
}

/** Shown while a game is being made, and while a half-made one is being deleted. */
export function SetupGameWizardProgress(props: SetupGameWizardProgressProps) {
  const { isLoading, errorMessage, onCancel, onRetry } = props
  if (isLoading || !errorMessage) {
    return (
      <main className={styles.progress} role="status">
        <span className={styles.spinner}>
          <Spinner size="xl" />
        </span>
        <h1>{t('setupGameWizard.generatingSummary.title')}</h1>
        <p>{t('setupGameWizard.generatingSummary.itWillTakeSometime')}</p>
      </main>
    )
  }
  return (
    <main className={clsx(styles.progress, styles.failed)}>
      <WarningOutlineIcon size={48} />
      <h1>{t('common.error.title')}</h1>
      <p role="alert">{errorMessage}</p>
      <div className={styles.buttons}>
        <Button fixed buttonVariant="secondary" onClick={onCancel}>
          {t('common.cancel')}
        </Button>
        <Button fixed onClick={onRetry}>
          {t('common.retry')}
        </Button>
      </div>
    </main>
  )
}
