import type { ReactNode } from 'react'

import styles from './row-actions.module.css'

/** The last cell of a row, with its buttons aligned on the right. */
export const RowActions = ({ children }: { children: ReactNode }) => (
  <div className={styles.actions}>{children}</div>
)
