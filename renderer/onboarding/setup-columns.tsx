import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './setup-columns.module.css'

interface SetupColumnsProps {
  /** On the page's ground. */
  actions: ReactNode
  /** What comes of them, on the darker ground. */
  outcome: ReactNode
  /** Once it is there, it comes first. */
  isOutcomeFirst?: boolean
}

/** What the member does, and beside it what comes of it. Each scrolls by itself. */
export function SetupColumns({ actions, outcome, isOutcomeFirst = false }: SetupColumnsProps) {
  const columns = [
    <section key="actions" className={styles.actions}>
      {actions}
    </section>,
    <aside key="outcome" className={styles.outcome}>
      {outcome}
    </aside>,
  ]
  return (
    <main className={clsx(styles.columns, isOutcomeFirst && styles.isOutcomeFirst)}>
      {isOutcomeFirst ? columns.toReversed() : columns}
    </main>
  )
}

/** The buttons along the window's lower edge. */
export const SetupBar = ({ className, children }: { className?: string; children: ReactNode }) => (
  <footer className={clsx(styles.bar, className)}>{children}</footer>
)
