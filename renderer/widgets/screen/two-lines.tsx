import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './two-lines.module.css'

interface TwoLinesProps {
  /** The name, strong. */
  children: ReactNode
  /** What tells it from others of that name, muted. Icons may stand in it. */
  second?: ReactNode
  className?: string
}

/** The main cell of a row: both lines end in an ellipsis. */
export const TwoLines = ({ children, second, className }: TwoLinesProps) => (
  <div className={clsx(styles.lines, className)}>
    <div className={styles.first}>{children}</div>
    {second && <div className={styles.second}>{second}</div>}
  </div>
)
