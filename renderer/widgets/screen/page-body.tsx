import type { ReactNode } from 'react'

import styles from './page-body.module.css'

interface PageBodyProps {
  children: ReactNode
  /** Pages, disks and the like: it stays in sight at the window's lower edge. */
  foot?: ReactNode
}

/** The room of a page. What is longer scrolls; a table scrolls by itself, under its heads. */
export const PageBody = ({ children, foot }: PageBodyProps) => (
  <main className={styles.page}>
    <div className={styles.content}>{children}</div>
    {foot && <footer className={styles.foot}>{foot}</footer>}
  </main>
)
