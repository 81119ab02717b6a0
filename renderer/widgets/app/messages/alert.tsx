/*
 * Draws the message boxes that stand in a page. Alert lays out an optional icon, the text and an
 * optional close button; the ready-made variants and AlertV2 choose a look and an icon and leave
 * the layout to it. No box holds state: closing just calls the owner's onClose, and the box stays
 * until the owner stops rendering it.
 */
import clsx from 'clsx'
import type { ComponentType, MouseEvent, ReactNode } from 'react'

import { Enum, type NameOf } from '../../../../shared/core/enum.ts'
import { CheckCircleIcon, ErrorStrokeIcon, WarningOutlineIcon } from '../../../icons/app/app-icons.ts'
import { InfoCircleSolidIcon } from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'
import styles from './alert.module.css'

export const AlertStyles = {
  green: styles.green,
  red: styles.red,
  yellow: styles.yellow,
  blue: styles.blue,
  icon: styles.icon,
  smallPad: styles.smallPad,
}

interface AlertProps {
  className?: string
  icon?: ReactNode
  children?: ReactNode
  /** Without it, there is no close button. */
  onClose?(): void
}

export function Alert({ className, icon, children, onClose }: AlertProps) {
  // The event is not passed on, so the owner's callback gets no argument.
  function close(event: MouseEvent) {
    event.preventDefault()
    onClose?.()
  }
  return (
    <div className={clsx(styles.alertContainer, className)}>
      <div className={styles.leftPad} />
      {icon && (
        <div className={styles.iconSection}>
          <div className={styles.iconContainer}>{icon}</div>
        </div>
      )}
      <div className={styles.textSection}>{children}</div>
      <div className={styles.closeButtonSection}>
        {onClose && (
          <button
            type="button"
            title={t('common.close')}
            aria-label={t('common.close')}
            className={clsx('iconButton', styles.closeButton)}
            onClick={close}
          >
            ✖
          </button>
        )}
      </div>
    </div>
  )
}

export const AlertText = ({ title, children }: { title?: ReactNode; children?: ReactNode }) => (
  <div className={styles.alertText}>
    {title && <div className={styles.title}>{title}</div>}
    <div className={styles.content}>{children}</div>
  </div>
)

/**
 * Called at module load, once per look, so each alert keeps one component identity. Calling it
 * while rendering would make React remount the alert each time.
 */
const readyMadeAlert = (look: string, Icon: ComponentType<{ className?: string; size?: number }>) =>
  function ReadyMadeAlert({ className, ...props }: Omit<AlertProps, 'icon'>) {
    const icon = <Icon className={styles.icon} size={18} />
    // The caller's className is added to the look and does not replace it, so the colour stays.
    return <Alert {...props} icon={icon} className={clsx(look, className)} />
  }

export const CustomAlert = {
  GreenAlert: readyMadeAlert(styles.green, CheckCircleIcon),
  YellowAlert: readyMadeAlert(styles.yellow, WarningOutlineIcon),
  RedAlert: readyMadeAlert(styles.red, ErrorStrokeIcon),
}

export const AlertV2Type = Enum('error', 'warning', 'info')
export type AlertV2Type = NameOf<typeof AlertV2Type>

/**
 * The Record type demands a look for each name in AlertV2Type, so a new type without one does not
 * compile.
 */
const looks: Record<AlertV2Type, string> = { error: styles.red, warning: styles.yellow, info: styles.blue }

interface AlertV2Props {
  type?: AlertV2Type
  message: ReactNode
  className?: string
}

/**
 * The type changes only the colour; the icon is the same for all three. No onClose is accepted, so
 * this box has no close button.
 */
export const AlertV2 = ({ type = AlertV2Type.info, message, className }: AlertV2Props) => (
  <Alert
    className={clsx(styles.bordered, looks[type], className)}
    icon={<InfoCircleSolidIcon size={18} className={styles.icon} />}
  >
    {message}
  </Alert>
)
