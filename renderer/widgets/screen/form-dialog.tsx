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
  /** On the acting button. */
  action: ReactNode
  /** What the acting button does, and Enter in a field. Undefined while something is missing. */
  onAction: (() => void) | undefined
  isBusy?: boolean
  /** On the acting button meanwhile, where "Loading" would say the wrong thing. */
  busyAction?: ReactNode
  /** For work that goes on without the dialog: the member may close it meanwhile. So it is with every deletion. */
  canLeaveWork?: boolean
  /** For what cannot be undone. */
  isDestructive?: boolean
  /** Has no fields, and is narrower. */
  isQuestion?: boolean
  /** Red or yellow behind the title, where a question warns of more than its title says. */
  tint?: typeof DialogType.WARNING | typeof DialogType.CHANGE
  /** Without it only the buttons answer. It rests while the dialog works, unless it is there "always". */
  hasCloseIcon?: boolean | 'always'
  /** Under the title, for a long form. */
  hasLine?: boolean
  /** On the other button, where it does not say "Cancel". */
  dismissal?: ReactNode
  onClose(): void
  className?: string | undefined
  children: ReactNode
}

/** Fields one below the other, the button that acts on them, and the one that leaves everything as it was. */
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
