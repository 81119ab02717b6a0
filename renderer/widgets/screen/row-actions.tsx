import type { ReactNode } from 'react'

import styles from './row-actions.module.css'

/** The last cell of a row: its buttons stand at the right edge. */
export const RowActions = ({ children }: { children: ReactNode }) => (
  <div className={styles.actions}>{children}</div>
)
