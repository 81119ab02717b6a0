import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './badge.module.css'

/** One colour for each badge, and `normalCase` where the text keeps its own case. */
export const BadgeStyles = {
  base: styles.base,
  green: styles.green,
  red: styles.red,
  yellow: styles.yellow,
  normalCase: styles.normalCase,
  blue: styles.blue,
  deepBlue: styles.deepBlue,
}

interface BadgeProps {
  children?: ReactNode
  className?: string
  title?: string
}

export const Badge = ({ children, className, title }: BadgeProps) => (
  <span className={clsx(styles.badge, className)} title={title}>
    {children}
  </span>
)
