/*
 * Asks a yes-or-no question before a change. It keeps no state: each button calls its callback and
 * nothing more, so the owner decides when the dialog goes away. The stylesheet is also used by the
 * delete dialog and the general confirmation dialog, so a change there affects all three.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'

import { t } from '../../texts/texts.ts'
import { PressButton } from '../press-button.tsx'
import { ButtonStyles } from './button-styles.ts'
import styles from './confirmation-change-dialog.module.css'
import { Dialog, DialogBody, DialogFooter, DialogHeader, DialogType } from './dialog.tsx'

interface ConfirmationChangeDialogProps {
  className?: string
  titleDialog: ReactNode
  bodyDialog: ReactNode
  /**
   * Accepting does not call onClose as well, so the owner has to close the dialog from here.
   */
  onAccept(): void
  onClose(): void
}

export function ConfirmationChangeDialog(props: ConfirmationChangeDialogProps) {
  const { className, titleDialog, bodyDialog, onAccept, onClose } = props
  const { button, primary, secondary, fixed } = ButtonStyles
  // The header gets no onClose, unlike in the delete dialog, so this component offers closing
  // through the second button alone.
  return (
    <Dialog
      className={clsx(styles.confirmationDialog, className)}
      dialogHeader={<DialogHeader type={DialogType.CHANGE} title={titleDialog} />}
      dialogBody={<DialogBody type={DialogType.CONFIRMATION}>{bodyDialog}</DialogBody>}
      dialogFooter={
        <DialogFooter type={DialogType.CONFIRMATION}>
          <PressButton className={clsx(button, primary, fixed)} onClick={() => onAccept()}>
            {t('AppComponent.common.yes')}
          </PressButton>
          <PressButton className={clsx(button, secondary, fixed)} onClick={() => onClose()}>
            {t('AppComponent.common.no')}
          </PressButton>
        </DialogFooter>
      }
    />
  )
}
