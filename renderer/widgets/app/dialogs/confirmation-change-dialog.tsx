/*
 * Puts a question about a change into a `FormDialog` with two fixed answers and no close icon. It
 * holds no state, and accepting does not close it here: the owner decides when to stop rendering
 * it.
 */
import type { ReactNode } from 'react'

import { t } from '../../../texts/texts.ts'
import { FormDialog } from '../../screen/form-dialog.tsx'

interface ConfirmationChangeDialogProps {
  className?: string
  titleDialog: ReactNode
  bodyDialog: ReactNode
  onAccept(): void
  onClose(): void
}

export const ConfirmationChangeDialog = (props: ConfirmationChangeDialogProps) => (
  <FormDialog
    isQuestion
    tint="change"
    hasCloseIcon={false}
    className={props.className}
    title={props.titleDialog}
    action={t('AppComponent.common.yes')}
    onAction={props.onAccept}
    dismissal={t('AppComponent.common.no')}
    onClose={props.onClose}
  >
    {props.bodyDialog}
  </FormDialog>
)
