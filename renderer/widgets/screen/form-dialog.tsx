import clsx from 'clsx'
import type { ReactNode } from 'react'

import { t } from '../../texts/texts.ts'
import questionStyles from '../app/dialogs/confirmation-change-dialog.module.css'
import { Dialog, DialogBody, DialogFooter, DialogHeader } from '../app/dialogs/dialog.tsx'
import type { DialogType } from '../app/dialogs/dialog.tsx'
import { FormGroup } from '../app/fields/form-group.tsx'
import { Button, ButtonVariant } from '../corelib/button.tsx'
import { ThreeDotsLoading } from '../corelib/waiting/three-dots-loading.tsx'

interface FormDialogProps {
  title: ReactNode
  /** The label of the main button. */
  action: ReactNode
  /** Called by the main button, and by Enter in a field. Undefined while the form is incomplete. */
  onAction: (() => void) | undefined
  isBusy?: boolean
  /** The label of the main button while it is busy. "Loading" by default. */
  busyAction?: ReactNode
  /** Allows closing the dialog while it is busy, for work that continues without it. The default for deletions. */
  canLeaveWork?: boolean
  /** For actions that cannot be undone. */
  isDestructive?: boolean
  /** A question without fields, in a narrower dialog. */
  isQuestion?: boolean
  /** Colours the title red or yellow, for a question with a warning. */
  tint?: typeof DialogType.WARNING | typeof DialogType.CHANGE
  /**
   * False when only the buttons may close the dialog. The icon is hidden while the dialog is busy, unless this is
   * "always".
   */
  hasCloseIcon?: boolean | 'always'
  /** Draws a line below the title, for a long form. */
  hasLine?: boolean
  /** The label of the other button. "Cancel" by default. */
  dismissal?: ReactNode
  onClose(): void
  className?: string | undefined
  children: ReactNode
}

/** A dialog with fields, a button that submits them, and one that cancels. */
export function FormDialog(props: FormDialogProps) {
  const { action, onAction, isBusy = false, isDestructive = false, isQuestion = false, onClose } = props
  const { hasCloseIcon = true, dismissal = t('common.cancel') } = props
  const isDeletion = isQuestion && isDestructive
  const { canLeaveWork = isDeletion, busyAction = isDeletion && <ThreeDotsLoading /> } = props
  const isHeld = isBusy && !canLeaveWork
  return (
    <Dialog
      className={clsx(isQuestion && questionStyles.confirmationDialog, props.className)}
      onSubmit={isBusy || isQuestion ? undefined : onAction}
      dialogHeader={
        <DialogHeader
          title={props.title}
          {...(props.tint && { type: props.tint })}
          withLineSeparator={props.hasLine ?? false}
          {...((hasCloseIcon === 'always' || (hasCloseIcon && !isHeld)) && { onClose })}
        />
      }
      dialogBody={
        <DialogBody className={clsx(isQuestion && questionStyles.question)}>
          {isQuestion ? props.children : <FormGroup>{props.children}</FormGroup>}
        </DialogBody>
      }
      dialogFooter={
        <DialogFooter>
          <Button
            fixed
            buttonVariant={isDestructive ? ButtonVariant.destructive : ButtonVariant.primary}
            disabled={!onAction}
            isLoading={isBusy}
            loadingLabel={busyAction || undefined}
            onClick={() => onAction?.()}
          >
            {action}
          </Button>
          <Button fixed buttonVariant={ButtonVariant.secondary} disabled={isHeld} onClick={() => onClose()}>
            {dismissal}
          </Button>
        </DialogFooter>
      }
    />
  )
}
