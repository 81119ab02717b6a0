import { WarningIcon } from '../../../icons/app/app-icons.ts'
import { t } from '../../../texts/texts.ts'
import { Button, ButtonVariant } from '../../corelib/button.tsx'
import { Dialog, DIALOG_VARIANT, DialogBody, DialogFooter, DialogHeader } from './dialog.tsx'
import styles from './pwned-password-error-dialog.module.css'

/** Shown when the backend refuses a new password because it is known from a data breach. */
export function PwnedPasswordErrorDialog({ onButtonClick }: { onButtonClick(): void }) {
  return (
    <Dialog
      className={styles.pwnedPasswordErrorDialog}
      dialogVariant={DIALOG_VARIANT.negative}
      dialogHeader={<DialogHeader title={t('pwnedPasswordDialog.header.title')} onClose={onButtonClick} />}
      dialogBody={
        <DialogBody className={styles.pwnedPasswordErrorBody}>
          <WarningIcon className={styles.warningIcon} />
          <div>
            <h3 className={styles.pwnedPasswordErrorTitle}>{t('pwnedPasswordDialog.body.title')}</h3>
            <p className={styles.pwnedPasswordErrorContent}>{t('pwnedPasswordDialog.body.content')}</p>
          </div>
        </DialogBody>
      }
      dialogFooter={
        <DialogFooter className={styles.pwnedPasswordErrorDialogFooter}>
          <Button buttonVariant={ButtonVariant.destructive} onClick={() => onButtonClick()}>
            {t('pwnedPasswordDialog.footer.closeButtonText')}
          </Button>
        </DialogFooter>
      }
    />
  )
}
