import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './notice.module.css'

interface NoticeProps {
  /** A drawing of 24 pixels, or the three hollow blocks. */
  picture?: ReactNode
  title?: ReactNode
  message?: ReactNode
  /** Normally one button. */
  action?: ReactNode
  className?: string
  role?: 'alert' | 'status'
}

/** What stands in the middle of a surface in place of its content. */
export const Notice = ({ picture, title, message, action, className, role }: NoticeProps) => (
  <div className={clsx(styles.notice, className)} role={role}>
    {picture}
    {title && <div className={styles.title}>{title}</div>}
    {message && <p className={styles.message}>{message}</p>}
    {action && <div className={styles.action}>{action}</div>}
  </div>
)
