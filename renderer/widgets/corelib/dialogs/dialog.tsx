import './dialog.css'
import clsx from 'clsx'
import type { ReactNode } from 'react'

import { Enum, type NameOf } from '../../../../shared/core/enum.ts'
import { DialogFrame } from '../../../foundation/overlay/overlay.ts'
import styles from '../../app/dialogs/dialog.module.css'

export { DialogBody, DialogFooter, DialogHeader } from '../../app/dialogs/dialog.tsx'

export const DIALOG_VARIANT = Enum('success', 'error', 'warning', 'default')
export type DialogVariant = NameOf<typeof DIALOG_VARIANT>

const CONTAINER_ID = 'dialogWrapper'
const appearance = { start: 'commonDialogTransition-appear', active: 'commonDialogTransition-appear-active' }

/** Created for the first dialog, and never removed. */
export function getDialogContainer(): HTMLElement {
  const present = document.getElementById(CONTAINER_ID)
  if (present) return present
  const container = document.createElement('div')
  container.id = CONTAINER_ID
  document.body.append(container)
  return container
}

interface DialogProps {
  dialogHeader?: ReactNode
  dialogBody?: ReactNode
  dialogFooter?: ReactNode
  /** Shown after the footer. */
  dialogChildren?: ReactNode
  dialogVariant?: DialogVariant
  /** Called on Enter in a field. Leave it out while the dialog cannot be submitted. */
  onSubmit?: (() => void) | undefined
  className?: string
  dialogOverlayClassName?: string
  isWebStyle?: boolean
}

export function Dialog(props: DialogProps) {
  const { dialogVariant = DIALOG_VARIANT.default, className, dialogOverlayClassName, isWebStyle } = props
  return (
    <DialogFrame
      container={getDialogContainer()}
      overlayClassName={clsx('commonDialogOverlay', styles.dialogOverlay, dialogOverlayClassName)}
      className={clsx('commonDialog', styles.dialog, dialogVariant, className, isWebStyle && 'web-style')}
      appearance={appearance}
      onSubmit={props.onSubmit}
    >
      {props.dialogHeader}
      {props.dialogBody}
      {props.dialogFooter}
      {props.dialogChildren}
    </DialogFrame>
  )
}
