import clsx from 'clsx'
import type { ReactNode } from 'react'

import {
  CloseIcon,
  NotificationErrorIcon,
  NotificationNormalIcon,
  NotificationSuccessIcon,
} from '../../../icons/app/app-icons.ts'
import { t } from '../../../texts/texts.ts'
import styles from './toast-notification.module.css'
import { ToastNotificationType } from './toast-manager.ts'
import type { ToastDetails, ToastRecord } from './toast-manager.ts'

const icons = {
  [ToastNotificationType.positive]: NotificationSuccessIcon,
  [ToastNotificationType.negative]: NotificationErrorIcon,
  [ToastNotificationType.normal]: NotificationNormalIcon,
}

export function ToastNotificationIcon({ type }: { type: ToastNotificationType }) {
  const Icon = icons[type]
  return Icon ? <Icon size={18} /> : null
}

export const ToastNotificationStyleFromType = (type: ToastNotificationType): string => styles[type]

interface ToastNotificationProps {
  dataToastNotification: ToastRecord
  onRemoveNotification(toast: ToastRecord): void
}

export function ToastNotification({ dataToastNotification, onRemoveNotification }: ToastNotificationProps) {
  const { type, content, contentDetails, enableCloseIcon } = dataToastNotification
  return (
    <ToastNotificationShell
      icon={<ToastNotificationIcon type={type} />}
      className={ToastNotificationStyleFromType(type)}
      expandChildren={contentDetails}
      onCloseButton={enableCloseIcon ? () => onRemoveNotification(dataToastNotification) : undefined}
    >
      {content}
    </ToastNotificationShell>
  )
}

interface ToastNotificationShellProps {
  children: ReactNode
  expandChildren?: ToastDetails
  icon?: ReactNode
  className?: string
  onCloseButton?(): void
}

export function ToastNotificationShell(props: ToastNotificationShellProps) {
  const { children, expandChildren, icon, className, onCloseButton } = props
  return (
    <div className={clsx(styles.toastNotification, className)}>
      <div className={styles.toastNotificationDefault}>
        <div className={styles.leftSection}>
          <div className={styles.toastNotificationIcon}>{icon}</div>
          <div className={styles.toastNotificationMessage}>{children}</div>
        </div>
        {onCloseButton && (
          <button
            type="button"
            className={clsx('iconButton', styles.closeIcon)}
            title={t('common.close')}
            // After the first click of a double click, a waiting toast may be here. The second must not close it unread.
            onClick={({ detail }) => {
              if (detail !== 2) onCloseButton()
            }}
          >
            <CloseIcon size={16} />
          </button>
        )}
      </div>
      {expandChildren && <Details {...expandChildren} />}
    </div>
  )
}

function Details({ game, errorCode, errorText }: ToastDetails) {
  return (
    <div className={styles.toastNotificationDetails}>
      <div className={styles.gameName}>
        <span>{t('GameInstallation.PS5.deploy.notification.unknownError.game')}</span>
        <span className={styles.value}>{game}</span>
      </div>
      <div className={styles.errorCode}>
        <span>{t('GameInstallation.PS5.deploy.notification.unknownError.code')}</span>
        <span className={styles.value}>{errorCode}</span>
      </div>
      <div className={styles.errorText}>{errorText}</div>
    </div>
  )
}
