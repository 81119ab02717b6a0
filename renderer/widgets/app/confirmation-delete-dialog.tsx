/*
 * Asks for confirmation before a deletion and shows its progress. The owner starts the work in
 * onDelete, sets isLoading while it runs and removes the dialog afterwards, since nothing here
 * closes it. Both the header and the cancel button lead to onClose.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'

import { t } from '../../texts/texts.ts'
import { ThreeDotsLoading } from '../corelib/three-dots-loading.tsx'
import { PressButton } from '../press-button.tsx'
import { ButtonStyles } from './button-styles.ts'
import styles from './confirmation-change-dialog.module.css'
import { Dialog, DialogBody, DialogFooter, DialogHeader } from './dialog.tsx'

interface ConfirmationDeleteDialogProps {
  className?: string
  titleDialog: ReactNode
  bodyDialog: ReactNode
  deleteBtnText?: ReactNode
  onDelete(): void
  /**
   * Can be called while isLoading is set, and gets no argument from the cancel button that would
   * tell. The owner must expect a close in the middle of a deletion.
   */
  onClose(): void
  isLoading?: boolean
}

/** Cancel and the close icon stay usable while the deletion runs. */
export function ConfirmationDeleteDialog(props: ConfirmationDeleteDialogProps) {
  const { className, titleDialog, bodyDialog, onDelete, onClose, isLoading } = props
  // The default replaces only undefined; a null passed by the owner would leave the button without
  // text.
  const { deleteBtnText = t('AppComponent.common.delete') } = props
  const { button, destructive, secondary, fixed } = ButtonStyles
  // While loading, the delete button gets the disabled look and isBusy, and the dots take the
  // place of its text.
  return (
    <Dialog
      className={clsx(styles.confirmationDialog, className)}
      dialogHeader={<DialogHeader title={titleDialog} onClose={onClose} />}
      dialogBody={<DialogBody>{bodyDialog}</DialogBody>}
      dialogFooter={
        <DialogFooter>
          <PressButton
            className={clsx(button, destructive, fixed, isLoading && ButtonStyles.disabled)}
            isBusy={isLoading}
            onClick={() => onDelete()}
          >
            {isLoading ? <ThreeDotsLoading /> : deleteBtnText}
          </PressButton>
          <PressButton className={clsx(button, secondary, fixed)} onClick={() => onClose()}>
            {t('AppComponent.common.cancel')}
          </PressButton>
        </DialogFooter>
      }
    />
  )
}
