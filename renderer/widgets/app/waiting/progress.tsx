import clsx from 'clsx'

import styles from './progress.module.css'

export const ProgressFillClassNames = {
  defaultFill: styles.defaultFill,
  paused: styles.paused,
  /** Passes along the track again and again, as wide as the fraction says. */
  unknownLength: styles.unknownLength,
}

interface ProgressProps {
  /** A fraction from 0 to 1. */
  percentage: number
  fillClassName?: string
  className?: string
}

export function Progress({ percentage, fillClassName = styles.defaultFill, className }: ProgressProps) {
  const percent = Math.round(100 * percentage)
  const isKnown = fillClassName !== styles.unknownLength
  return (
    <div
      role="progressbar"
      aria-label="Progress"
      aria-valuenow={isKnown ? percent : undefined}
      className={clsx(styles.progress, className)}
    >
      <div className={clsx(styles.filled, fillClassName)} style={{ width: `${percent}%` }} />
    </div>
  )
}
