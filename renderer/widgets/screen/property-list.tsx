import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './property-list.module.css'

interface PropertyListProps {
  /**
   * By default, rows for a dialog. "small": for a card, or below a table row. "ruled": wide rows with space for
   * controls. "figures": aligns sizes and counts on the right.
   */
  look?: 'small' | 'ruled' | 'figures'
  title?: ReactNode
  children?: ReactNode
}

/** Names on the left, and their values in one column. */
export const PropertyList = ({ look, title, children }: PropertyListProps) => (
  <div className={styles.box}>
    {title && <h3 className={styles.title}>{title}</h3>}
    <dl className={clsx(styles.list, look && styles[look])}>{children}</dl>
  </div>
)

interface PropertyProps {
  name: ReactNode
  /** An unknown value is shown as "-". */
  children?: ReactNode
}

export const Property = ({ name, children = '-' }: PropertyProps) => (
  <div className={styles.row}>
    <dt>{name}</dt>
    <dd>{children}</dd>
  </div>
)
