import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './marks.module.css'

/** How many new things wait behind a tab or a button. Nothing at 0. */
export const Counter = ({ count }: { count: number }) =>
  count > 0 && <span className={styles.counter}>{count > 99 ? '99+' : count}</span>

interface StatusDotProps {
  /** "off" is grey, "none" hollow. */
  state: 'ok' | 'wait' | 'failed' | 'off' | 'none'
  /** The word without which a colour says nothing. */
  children: ReactNode
}

export const StatusDot = ({ state, children }: StatusDotProps) => (
  <span className={styles.status}>
    <i className={clsx(styles.dot, styles[state])} />
    {children}
  </span>
)
