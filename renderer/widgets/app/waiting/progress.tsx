import clsx from 'clsx'

import styles from './progress.module.css'

export const ProgressFillClassNames = {
  defaultFill: styles.defaultFill,
  paused: styles.paused,
  /** For an unknown duration: a bar that moves along the track repeatedly. `percentage` is its width. */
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
