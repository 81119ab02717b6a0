import clsx from 'clsx'
import type { ReactNode } from 'react'

import { WarningOutlineIcon } from '../../icons/app/app-icons.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  ButtonVariant,
  Dialog,
  DialogBody,
  DialogFooter,
  DialogStyles,
  DialogText,
  ThreeDotsLoading,
} from '../../widgets/screen/screen.ts'
import styles from './state-dialog.module.css'

interface StateDialogProps {
  sign: ReactNode
  hasFailed?: boolean
  /** Line breaks are kept. */
  text: string
  button?: ReactNode
  /** Without it there is no close button. */
  onClose?: (() => void) | undefined
  otherButton?: ReactNode
}

/** An icon, a text and usually one button. */
const StateDialog = ({ sign, hasFailed, text, button, onClose, otherButton }: StateDialogProps) => (
  <Dialog
    className={DialogStyles.narrow}
    onSubmit={onClose}
    dialogBody={
      <DialogBody>
        <div role={hasFailed ? 'alert' : 'status'} className={clsx(styles.state, hasFailed && styles.failed)}>
          {sign}
          <p>
            <DialogText>{text}</DialogText>
          </p>
        </div>
      </DialogBody>
    }
    dialogFooter={
      onClose && (
        <DialogFooter>
          <Button fixed buttonVariant={ButtonVariant.secondary} onClick={() => onClose()}>
            {button}
          </Button>
          {otherButton}
        </DialogFooter>
      )
    }
  />
)

interface UploadFailedProps {
  text: string
  onClose(): void
  /** A second button beside "Close". */
  action?: { label: string; onClick(): void } | undefined
}

export const UploadFailedDialog = ({ text, onClose, action }: UploadFailedProps) => (
  <StateDialog
    hasFailed
    sign={<WarningOutlineIcon size={24} className={styles.sign} />}
    text={text}
    button={t('common.close')}
    onClose={onClose}
    otherButton={
      action && (
        <Button buttonVariant={ButtonVariant.secondary} onClick={() => action.onClick()}>
          {action.label}
        </Button>
      )
    }
  />
)

export const UploadWaitingDialog = ({ text, onCancel }: { text: string; onCancel(): void }) => (
  <StateDialog sign={<ThreeDotsLoading />} text={text} button={t('common.cancel')} onClose={onCancel} />
)
