import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './property-list.module.css'

interface PropertyListProps {
  /**
   * Without one: the rows of a dialog. "small": the same in a card or under a row. "ruled": wide rows with room
   * for controls. "figures": sizes and counts at the right edge.
   */
  look?: 'small' | 'ruled' | 'figures'
  title?: ReactNode
  children?: ReactNode
}

/** Names at the left, their values in one column. */
export const PropertyList = ({ look, title, children }: PropertyListProps) => (
  <div className={styles.box}>
    {title && <h3 className={styles.title}>{title}</h3>}
    <dl className={clsx(styles.list, look && styles[look])}>{children}</dl>
  </div>
)

interface PropertyProps {
  name: ReactNode
  /** A value that is unknown reads "-". */
  children?: ReactNode
}

export const Property = ({ name, children = '-' }: PropertyProps) => (
  <div className={styles.row}>
    <dt>{name}</dt>
    <dd>{children}</dd>
  </div>
)
