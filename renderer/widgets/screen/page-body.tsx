import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './page-body.module.css'

interface PageBodyProps {
  /** The page's name for screen readers, if the page shows no title. */
  name?: string
  children: ReactNode
  /** Stays visible at the bottom of the window, for example the pagination or the disk usage. */
  foot?: ReactNode
}

/** The content area of a page. Long content scrolls; a table scrolls by itself, below its header row. */
export const PageBody = ({ name, children, foot }: PageBodyProps) => (
  <main className={styles.page}>
    {name && <h1 className={styles.unseen}>{name}</h1>}
    <div className={styles.content}>{children}</div>
    {foot && <footer className={styles.foot}>{foot}</footer>}
  </main>
)

/** For a page whose tabs each have their own footer. Must be the last element of the page. */
export const PageFoot = ({ children }: { children: ReactNode }) => (
  <footer className={clsx(styles.foot, styles.isWithin)}>{children}</footer>
)
