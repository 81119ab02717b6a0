import clsx from 'clsx'
import type { CSSProperties, ReactNode, Ref, UIEventHandler } from 'react'

import { Enum, type NameOf } from '../../../../shared/core/enum.ts'
import {
  DialogFrame,
  generateRootLevelContainer,
  useDialogTitleId,
} from '../../../foundation/overlay/overlay.ts'
import { CloseIcon } from '../../../icons/app/app-icons.ts'
import { t } from '../../../texts/texts.ts'
import styles from './dialog.module.css'
import questionStyles from './confirmation-change-dialog.module.css'

export const DIALOG_VARIANT = Enum('positive', 'negative')
export type DialogVariant = NameOf<typeof DIALOG_VARIANT>

export const DialogType = {
  WARNING: 'warning',
  CHANGE: 'change',
  CONFIRMATION: 'confirmation',
  NO_PADDING: 'no-padding',
} as const
export type DialogType = (typeof DialogType)[keyof typeof DialogType]

/** For dialog sections whose type does not set these styles already. */
export const DialogStyles = {
  unpadBody: styles.unpadBody,
  headers: { warning: styles.warning, change: styles.change },
  /** For the dialog itself: as narrow as a question. */
  narrow: questionStyles.confirmationDialog,
}

export const DialogRootElement = generateRootLevelContainer({
  IDENTIFIER: 'NIMBREL-DIALOG-ROOT-ELEMENT',
  className: styles.dialogRoot,
})

const appearance = {
  start: styles['dialogTransition-appear'],
  active: styles['dialogTransition-appear-active'],
}

interface DialogProps {
  dialogHeader?: ReactNode
  dialogBody?: ReactNode
  dialogFooter?: ReactNode
  dialogVariant?: DialogVariant
  /** Called on Enter in a field. Leave it out while the dialog cannot be submitted. */
  onSubmit?: (() => void) | undefined
  /** For a dialog that only shows something: called on Escape and on a click beside it. */
  onDismiss?: () => void
  className?: string
  style?: CSSProperties
  overlayClassName?: string
}

export function Dialog(props: DialogProps) {
  const { dialogVariant, className, style, overlayClassName } = props
  return (
    <DialogFrame
      container={DialogRootElement.useAsBorrowed()}
      overlayClassName={clsx('app-region-no-drag', styles.dialogOverlay, overlayClassName)}
      className={clsx(styles.dialog, dialogVariant && styles[dialogVariant], className)}
      style={style}
      appearance={appearance}
      onSubmit={props.onSubmit}
      onDismiss={props.onDismiss}
    >
      {props.dialogHeader}
      {props.dialogBody}
      {props.dialogFooter}
    </DialogFrame>
  )
}

const headerLooks: Record<DialogType, string> = {
  [DialogType.WARNING]: styles.warning,
  [DialogType.CHANGE]: styles.change,
  [DialogType.CONFIRMATION]: styles.plainHeader,
  [DialogType.NO_PADDING]: styles.plainHeader,
}

/** Below a coloured header, body and footer keep their usual padding. */
const sectionLooks: Partial<Record<DialogType, string>> = {
  [DialogType.CHANGE]: styles.unpadBody,
  [DialogType.NO_PADDING]: styles.unpadBody,
}

interface DialogHeaderProps {
  className?: string
  title?: ReactNode
  /** Without it, there is no close icon. */
  onClose?(): void
  withLineSeparator?: boolean
  type?: DialogType
}

export function DialogHeader({ className, title, onClose, withLineSeparator, type }: DialogHeaderProps) {
  const classes = clsx(
    styles.dialogHeader,
    type && headerLooks[type],
    withLineSeparator && styles.withLineSeparator,
    className,
  )
  return (
    <header className={classes}>
      <h2 id={useDialogTitleId()} className={styles.title}>
        {title}
      </h2>
      {onClose && (
        <button
          type="button"
          className={clsx('iconButton', styles.closeIcon)}
          title={t('common.close')}
          onClick={() => onClose()}
        >
          <CloseIcon size={20} />
        </button>
      )}
    </header>
  )
}

/** Names a dialog without a header for screen readers, by its text. */
export const DialogText = ({ children }: { children: ReactNode }) => (
  <span id={useDialogTitleId()}>{children}</span>
)

interface DialogBodyProps {
  className?: string
  tabIndex?: number
  onScroll?: UIEventHandler<HTMLDivElement>
  dialogBodyRef?: Ref<HTMLDivElement>
  type?: DialogType
  children?: ReactNode
}

export function DialogBody(props: DialogBodyProps) {
  const { className, tabIndex, onScroll, dialogBodyRef, type, children } = props
  return (
    <div
      ref={dialogBodyRef}
      className={clsx(styles.dialogBody, type && sectionLooks[type], className)}
      tabIndex={tabIndex}
      onScroll={onScroll}
    >
      {children}
    </div>
  )
}

interface DialogFooterProps {
  className?: string
  type?: DialogType
  children?: ReactNode
}

export function DialogFooter({ className, type, children }: DialogFooterProps) {
  return (
    <footer className={clsx(styles.dialogFooter, type && sectionLooks[type], className)}>{children}</footer>
  )
}
