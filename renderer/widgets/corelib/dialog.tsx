import './dialog.css'
import clsx from 'clsx'
import type { ReactNode, Ref, UIEventHandler } from 'react'

import { Enum, type NameOf } from '../../../shared/core/enum.ts'
import { DialogFrame, useDialogTitleId } from '../../foundation/overlay/overlay.ts'
import { CloseIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import styles from '../app/dialog.module.css'

export const DIALOG_VARIANT = Enum('success', 'error', 'warning', 'default')
export type DialogVariant = NameOf<typeof DIALOG_VARIANT>

const CONTAINER_ID = 'dialogWrapper'
const appearance = { start: 'commonDialogTransition-appear', active: 'commonDialogTransition-appear-active' }

/** Made on first need and never removed. */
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
  /** Stands after the footer. */
  dialogChildren?: ReactNode
  dialogVariant?: DialogVariant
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
    >
      {props.dialogHeader}
      {props.dialogBody}
      {props.dialogFooter}
      {props.dialogChildren}
    </DialogFrame>
  )
}

interface DialogHeaderProps {
  className?: string
  title?: ReactNode
  /** Without it there is no close icon. */
  onClose?(): void
}

export function DialogHeader({ className, title, onClose }: DialogHeaderProps) {
  return (
    <header className={clsx('dialogHeader', styles.dialogHeader, className)}>
      <h2 id={useDialogTitleId()} className={clsx('dialogTitle', styles.title)}>
        {title}
      </h2>
      {onClose && (
        <button
          type="button"
          className={clsx('dialogClose', styles.closeIcon)}
          title={t('common.close')}
          onClick={() => onClose()}
        >
          <CloseIcon size={32} />
        </button>
      )}
    </header>
  )
}

export interface DialogBodyProps {
  className?: string
  tabIndex?: number
  onScroll?: UIEventHandler<HTMLDivElement>
  dialogBodyRef?: Ref<HTMLDivElement>
  children?: ReactNode
}

export function DialogBody({ className, tabIndex, onScroll, dialogBodyRef, children }: DialogBodyProps) {
  return (
    <div
      ref={dialogBodyRef}
      className={clsx('dialogBody', styles.dialogBody, className)}
      tabIndex={tabIndex}
      onScroll={onScroll}
    >
      {children}
    </div>
  )
}

export function DialogFooter({ className, children }: { className?: string; children?: ReactNode }) {
  return <footer className={clsx('dialogFooter', styles.dialogFooter, className)}>{children}</footer>
}
