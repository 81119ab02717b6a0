import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './heads.module.css'

interface SectionHeadProps {
  children: ReactNode
  /** Muted, after the heading. */
  note?: ReactNode
  right?: ReactNode
}

/** Over a part of a page. */
export const SectionHead = ({ children, note, right }: SectionHeadProps) => (
  <header className={styles.section}>
    <h2>{children}</h2>
    {note && <span className={styles.note}>{note}</span>}
    {right && <div className={styles.right}>{right}</div>}
  </header>
)

interface FilterBarProps {
  /** What narrows the list. */
  children?: ReactNode
  /** The search, and buttons for the whole list. Where there is no room beside the filters they take the next line. */
  right?: ReactNode
}

/** Between a page's head and its list. */
export const FilterBar = ({ children, right }: FilterBarProps) => (
  <div className={clsx('filterBar', styles.filters)}>
    {children}
    {right && <div className={styles.search}>{right}</div>}
  </div>
)
