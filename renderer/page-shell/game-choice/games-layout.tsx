import type { ReactNode } from 'react'

import styles from './game-choice.module.css'

interface GamesLayoutProps {
  title?: ReactNode
  line?: ReactNode
  children: ReactNode
}

/** Greets the member on the left, with the choice on the right. */
export const GamesLayout = ({ title, line, children }: GamesLayoutProps) => (
  <main className={styles.page}>
    <header className={styles.welcome}>
      {title && <h1>{title}</h1>}
      {line && <p>{line}</p>}
    </header>
    {children}
  </main>
)
