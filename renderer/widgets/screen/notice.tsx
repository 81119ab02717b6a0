import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './notice.module.css'

interface NoticeProps {
  /** An icon of 24 pixels, or the three outlined blocks. */
  picture?: ReactNode
  title?: ReactNode
  message?: ReactNode
  /** Usually one button. */
  action?: ReactNode
  className?: string
  role?: 'alert' | 'status'
}

/** A message in the middle of an area, instead of its content. */
export const Notice = ({ picture, title, message, action, className, role }: NoticeProps) => (
  <div className={clsx(styles.notice, className)} role={role}>
    {picture}
    {title && <div className={styles.title}>{title}</div>}
    {message && <p className={styles.message}>{message}</p>}
    {action && <div className={styles.action}>{action}</div>}
  </div>
)
