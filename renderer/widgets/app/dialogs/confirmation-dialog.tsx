/*
 * Asks a general question with a warning tint, in a `FormDialog` without a close icon. Both button
 * texts can be replaced, and each falls back to a standard one. Like its siblings it is stateless,
 * so it stays until the owner removes it.
 */
import type { ReactNode } from 'react'

import { t } from '../../../texts/texts.ts'
import { FormDialog } from '../../screen/form-dialog.tsx'

interface ConfirmationDialogProps {
  className?: string
  titleDialog: ReactNode
  bodyDialog: ReactNode
  onAccept(): void
  onClose(): void
  confirmButtonText?: ReactNode
  cancelButtonText?: ReactNode
  /** Disables only the confirming button. */
  disabled?: boolean
}

/**
 * Being disabled is expressed by passing no action at all, which turns off the confirming button
 * and leaves the dismissing one working.
 */
export const ConfirmationDialog = (props: ConfirmationDialogProps) => (
  <FormDialog
    isQuestion
    isDestructive
    tint="warning"
    hasCloseIcon={false}
    className={props.className}
    title={props.titleDialog}
    action={props.confirmButtonText ?? t('AppComponent.common.yes')}
    onAction={props.disabled ? undefined : props.onAccept}
    dismissal={props.cancelButtonText ?? t('AppComponent.common.no')}
    onClose={props.onClose}
  >
    {props.bodyDialog}
  </FormDialog>
)
