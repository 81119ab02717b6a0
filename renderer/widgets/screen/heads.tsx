import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './heads.module.css'

interface SectionHeadProps {
  children: ReactNode
  /** Muted text after the heading. */
  note?: ReactNode
  right?: ReactNode
}

/** The heading of a part of a page. */
export const SectionHead = ({ children, note, right }: SectionHeadProps) => (
  <header className={styles.section}>
    <h2>{children}</h2>
    {note && <span className={styles.note}>{note}</span>}
    {right && <div className={styles.right}>{right}</div>}
  </header>
)

interface FilterBarProps {
  /** The filters. */
  children?: ReactNode
  /**
   * The search field, and buttons that apply to the whole list. They move to the next line when there is no space
   * beside the filters.
   */
  right?: ReactNode
}

/** The row between a page's header and its list. */
export const FilterBar = ({ children, right }: FilterBarProps) => (
  <div className={clsx('filterBar', styles.filters)}>
    {children}
    {right && <div className={styles.search}>{right}</div>}
  </div>
)
