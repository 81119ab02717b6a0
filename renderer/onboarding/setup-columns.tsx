import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './setup-columns.module.css'

interface SetupColumnsProps {
  /** Usually the left column. */
  actions: ReactNode
  /** Usually the right column, on a darker ground. */
  outcome: ReactNode
  /** Puts the result on the left, for a game that is already made. */
  isOutcomeFirst?: boolean
}

/** Two columns that scroll on their own: what the member does, and its result. */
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
