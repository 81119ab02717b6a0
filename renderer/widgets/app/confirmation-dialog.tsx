/*
 * Asks for confirmation in a warning dialog whose confirming button has the destructive style.
 * Both button texts can be replaced, and the defaults are yes and no. Like its siblings it keeps
 * no state, and confirming calls only onAccept, so closing is left to the owner.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'

import { t } from '../../texts/texts.ts'
import { PressButton } from '../press-button.tsx'
import { ButtonStyles } from './button-styles.ts'
import styles from './confirmation-change-dialog.module.css'
import { Dialog, DialogBody, DialogFooter, DialogHeader, DialogType } from './dialog.tsx'

interface ConfirmationDialogProps {
  className?: string
  titleDialog: ReactNode
  bodyDialog: ReactNode
  onAccept(): void
  onClose(): void
  confirmButtonText?: ReactNode
  cancelButtonText?: ReactNode
  /** Locks only the confirming button. */
  disabled?: boolean
}

export function ConfirmationDialog(props: ConfirmationDialogProps) {
  const { className, titleDialog, bodyDialog, onAccept, onClose, disabled } = props
  // The translations are looked up during rendering, not when the module loads. They apply only
  // where the owner passes undefined.
  const { confirmButtonText = t('AppComponent.common.yes'), cancelButtonText = t('AppComponent.common.no') } =
    props
  // The disabled class is left out here, because that name already holds the prop; it is read as
  // ButtonStyles.disabled below.
  const { button, destructive, secondary, fixed } = ButtonStyles
  // The disabled prop sets both the look and the attribute of the confirming button, and the
  // cancelling one stays usable.
  return (
    <Dialog
      className={clsx(styles.confirmationDialog, className)}
      dialogHeader={<DialogHeader type={DialogType.WARNING} title={titleDialog} />}
      dialogBody={<DialogBody type={DialogType.CONFIRMATION}>{bodyDialog}</DialogBody>}
      dialogFooter={
        <DialogFooter type={DialogType.CONFIRMATION}>
          <PressButton
            className={clsx(button, destructive, fixed, disabled && ButtonStyles.disabled)}
            disabled={disabled}
            onClick={() => onAccept()}
          >
            {confirmButtonText}
          </PressButton>
          <PressButton className={clsx(button, secondary, fixed)} onClick={() => onClose()}>
            {cancelButtonText}
          </PressButton>
        </DialogFooter>
      }
    />
  )
}
