import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './marks.module.css'

/** The number of new things behind a tab or a button. Hidden at 0. */
export const Counter = ({ count }: { count: number }) =>
  count > 0 && <span className={styles.counter}>{count > 99 ? '99+' : count}</span>

interface StatusDotProps {
  /** "off" is grey, and "none" is only an outline. */
  state: 'ok' | 'wait' | 'failed' | 'off' | 'none'
  /** Names the state, because a colour alone is not enough. */
  children: ReactNode
}

export const StatusDot = ({ state, children }: StatusDotProps) => (
  <span className={styles.status}>
    <i className={clsx(styles.dot, styles[state])} />
    {children}
  </span>
)
