import { t } from '../../texts/texts.ts'
import { Button, Dialog, DialogBody, DialogFooter, DialogHeader } from '../../widgets/screen/screen.ts'
import styles from './dialogs.module.css'

/** Shown if the game's executable is missing. */
export const PlayErrorDialog = ({ entryFile, onClose }: { entryFile: string; onClose(): void }) => (
  <Dialog
    onSubmit={onClose}
    dialogHeader={<DialogHeader title={t('playError.dialog.title')} onClose={onClose} />}
    dialogBody={
      <DialogBody className={styles.paragraphs}>
        <p>{t('playError.dialog.body.text', { entryFile })}</p>
        <p>{t('playError.dialog.body.text2')}</p>
      </DialogBody>
    }
    dialogFooter={
      <DialogFooter>
        <Button fixed onClick={onClose}>
          Ok
        </Button>
      </DialogFooter>
    }
  />
)
