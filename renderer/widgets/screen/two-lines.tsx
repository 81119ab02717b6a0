import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './two-lines.module.css'

interface TwoLinesProps {
  /** The name, strong. */
  children: ReactNode
  /** What tells it from others of that name, muted. Icons may stand in it. */
  second?: ReactNode
  /** The first line is a value and not a name. */
  isValue?: boolean
  className?: string
}

/** The main cell of a row: both lines end in an ellipsis. */
export const TwoLines = ({ children, second, isValue = false, className }: TwoLinesProps) => (
  <div className={clsx(styles.lines, className)}>
    <div className={clsx(styles.first, isValue && styles.isValue)}>{children}</div>
    {second && <div className={styles.second}>{second}</div>}
  </div>
)
