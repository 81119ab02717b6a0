import clsx from 'clsx'
import type { ReactNode } from 'react'

import { ThreeDotsLoading } from '../corelib/waiting/three-dots-loading.tsx'
import styles from './state-band.module.css'

interface StateBandProps {
  /** Blue: still to come. Yellow: soon. Green: runs. Base: it is over. */
  colour?: 'blue' | 'yellow' | 'green' | 'base'
  /** The steps, or a badge with the state. */
  children?: ReactNode
  /** Times and the one button. */
  right?: ReactNode
  /** Dates and the like, under a line. It also makes the band as high as one with steps. */
  foot?: ReactNode
  isLoading?: boolean
}

/** Says across the whole page in which state its subject is, and what can be done next. */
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
