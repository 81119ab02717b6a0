import { Dialog, DialogBody, DialogHeader } from '../../widgets/screen/screen.ts'
import styles from './event.module.css'
import { LongText } from './long-text.tsx'

interface WholeTextDialogProps {
  title: string
  onClose(): void
  children: string
}

/** Shows the whole of a text that is cut off on the page. */
export const WholeTextDialog = ({ title, onClose, children }: WholeTextDialogProps) => (
  <Dialog
    className={styles.wholeText}
    dialogHeader={<DialogHeader title={title} onClose={onClose} />}
    dialogBody={
      <DialogBody>
        <LongText label={title}>{children}</LongText>
      </DialogBody>
    }
  />
)
