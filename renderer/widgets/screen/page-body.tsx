import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './page-body.module.css'

interface PageBodyProps {
  /** What screen readers call a page that shows no title. */
  name?: string
  children: ReactNode
  /** Pages, disks and the like: it stays in sight at the window's lower edge. */
  foot?: ReactNode
}

/** The room of a page. What is longer scrolls; a table scrolls by itself, under its heads. */
export const PageBody = ({ name, children, foot }: PageBodyProps) => (
  <main className={styles.page}>
    {name && <h1 className={styles.unseen}>{name}</h1>}
    <div className={styles.content}>{children}</div>
    {foot && <footer className={styles.foot}>{foot}</footer>}
  </main>
)

/** The same foot, for a page whose tabs have feet of their own: the last thing in the page. */
export const PageFoot = ({ children }: { children: ReactNode }) => (
  <footer className={clsx(styles.foot, styles.isWithin)}>{children}</footer>
)
