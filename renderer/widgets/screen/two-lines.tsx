import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './two-lines.module.css'

interface TwoLinesProps {
  /** The name, emphasised. */
  children: ReactNode
  /** Muted details that distinguish things of the same name. May contain icons. */
  second?: ReactNode
  /** Set it when the first line is a value instead of a name. */
  isValue?: boolean
  className?: string
}

/** The main cell of a row. Both lines end in an ellipsis when they are too long. */
export const TwoLines = ({ children, second, isValue = false, className }: TwoLinesProps) => (
  <div className={clsx(styles.lines, className)}>
    <div className={clsx(styles.first, isValue && styles.isValue)}>{children}</div>
    {second && <div className={styles.second}>{second}</div>}
  </div>
)
