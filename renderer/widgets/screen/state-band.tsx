import clsx from 'clsx'
import type { ReactNode } from 'react'

import { ThreeDotsLoading } from '../corelib/waiting/three-dots-loading.tsx'
import styles from './state-band.module.css'

interface StateBandProps {
  /** Blue: not started. Yellow: starts soon. Green: running. Base: over. */
  colour?: 'blue' | 'yellow' | 'green' | 'base'
  /** The steps, or a badge with the state. */
  children?: ReactNode
  /** Times, and one button. */
  right?: ReactNode
  /** Details such as dates, below a line. With them, the band is as high as one with steps. */
  foot?: ReactNode
  isLoading?: boolean
}

/** A band across the whole page that shows the state of its subject, and what the member can do next. */
export const StateBand = ({ colour = 'base', children, right, foot, isLoading = false }: StateBandProps) => (
  <section
    className={clsx(styles.band, styles[colour], foot && styles.isTall, isLoading && styles.isLoading)}
  >
    {isLoading && <ThreeDotsLoading className={styles.dots} />}
    <div className={styles.top}>
      {children}
      {right && <div className={styles.right}>{right}</div>}
    </div>
    {foot && <div className={styles.foot}>{foot}</div>}
  </section>
)
