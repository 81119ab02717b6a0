/*
 * Shows a message with an icon for its type, and ends it by a timer or by the close button. With
 * `onDismiss`, both ways call the owner and the notification stays visible until the owner removes
 * it. Without it, both set a hidden flag, and the component renders nothing from then on. The
 * timer is kept in a ref so that closing by hand can cancel it.
 */
import './notification.css'
import clsx from 'clsx'
import { useEffect, useRef, useState } from 'react'
import type { ReactNode } from 'react'

import { CheckIcon } from '../../../icons/app/app-icons.ts'
import { CloseIcon, ErrorIcon, InfoCircleIcon } from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'

/** The values are also class names. */
export const NotificationType = {
  success: 'notificationSuccess',
  warning: 'notificationWarning',
  error: 'notificationError',
} as const
/**
 * Shares its name with the object above, so one import serves as both the values and their union
 * type.
 */
export type NotificationType = (typeof NotificationType)[keyof typeof NotificationType]

const DEFAULT_NOTIFICATION_TIMEOUT = 10_000

const icons = {
  [NotificationType.success]: <CheckIcon size={16} />,
  [NotificationType.warning]: <InfoCircleIcon size={16} />,
  [NotificationType.error]: <ErrorIcon />,
}

interface NotificationProps {
  type: NotificationType
  message: ReactNode
  className?: string
  showCloseIcon?: boolean
  autoDismiss?: boolean
  /** In milliseconds. */
  timeOut?: number
  /**
   * Called when the notification should disappear; the owner must then remove it. Without it, the notification hides
   * itself.
   */
  onDismiss?(): void
}

export function Notification(props: NotificationProps) {
  const { type, message, className, showCloseIcon = true, onDismiss } = props
  const [isHidden, setIsHidden] = useState(false)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  // The timer keeps the props of the first render.
  const [{ autoDismiss = true, timeOut, onDismiss: onTimeOut }] = useState(props)

  // The dependencies come from state that never changes, so a new message or a new callback does
  // not restart the countdown. Unmounting cancels it, and the owner is not called for a
  // notification that is already gone.
  useEffect(() => {
    if (!autoDismiss) return
    const dismiss = onTimeOut ?? (() => setIsHidden(true))
    // `||` makes a `timeOut` of 0 mean the default of 10 seconds, not an immediate end.
    timer.current = setTimeout(dismiss, timeOut || DEFAULT_NOTIFICATION_TIMEOUT)
    return () => clearTimeout(timer.current)
  }, [autoDismiss, timeOut, onTimeOut])

  function dismissByHand() {
    // Without this, an owner that removes the notification late could get a second call from the
    // timer.
    clearTimeout(timer.current)
    if (onDismiss) onDismiss()
    else setIsHidden(true)
  }

  // Nothing sets the flag back to false, so a new message in the same instance stays hidden. A new
  // `key` makes a fresh one.
  if (isHidden) return null
  return (
    <div className={clsx('notification', type, className)} role="status">
      {icons[type]}
      <div className="notificationMessage">{message}</div>
      {showCloseIcon && (
        <button type="button" className="iconButton" title={t('common.close')} onClick={dismissByHand}>
          <CloseIcon />
        </button>
      )}
    </div>
  )
}

/** Shows the notifications of a panel at its top, above its content. */
export const NotificationWrapper = ({
  children,
  className,
}: {
  children?: ReactNode
  className?: string
}) => <div className={clsx('notificationWrapper', className)}>{children}</div>
