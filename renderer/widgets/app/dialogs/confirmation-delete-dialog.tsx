/*
 * Asks before something is deleted, by passing its properties on to a destructive `FormDialog`. It
 * does not track the deletion itself; the owner sets `isLoading` while it runs.
 */
import type { ReactNode } from 'react'

import { t } from '../../../texts/texts.ts'
import { FormDialog } from '../../screen/form-dialog.tsx'

interface ConfirmationDeleteDialogProps {
  className?: string
  titleDialog: ReactNode
  bodyDialog: ReactNode
  /**
   * Replaces the standard text unless it is null or undefined.
   */
  deleteBtnText?: ReactNode
  onDelete(): void
  onClose(): void
  /**
   * Locks the deleting button only, so the dialog can still be dismissed meanwhile.
   */
  isLoading?: boolean
}

export const ConfirmationDeleteDialog = (props: ConfirmationDeleteDialogProps) => (
  <FormDialog
    isQuestion
    isDestructive
    className={props.className}
    title={props.titleDialog}
    action={props.deleteBtnText ?? t('AppComponent.common.delete')}
    onAction={props.onDelete}
    isBusy={props.isLoading ?? false}
    dismissal={t('AppComponent.common.cancel')}
    onClose={props.onClose}
  >
    {props.bodyDialog}
  </FormDialog>
)
