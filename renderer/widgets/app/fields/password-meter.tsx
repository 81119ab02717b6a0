/*
 * Turns a password score from the caller into a bar of four segments and a translated word, using
 * a table of looks, text keys and segment counts.
 */
import clsx from 'clsx'

import { t } from '../../../texts/texts.ts'
import styles from './password-meter.module.css'

const weak = { look: styles.passwordMeterWeak, key: 'passwordMeter.weak', segments: 1 } as const
/**
 * Indexed by score, so the order matters. Scores 0 and 1 share the weak entry, so even the lowest
 * score fills one segment.
 */
const levels = [
  weak,
  weak,
  { look: styles.passwordMeterAverage, key: 'passwordMeter.average', segments: 2 },
  { look: styles.passwordMeterGood, key: 'passwordMeter.good', segments: 3 },
  { look: styles.passwordMeterStrong, key: 'passwordMeter.strong', segments: 4 },
] as const

interface PasswordMeterProps {
  /** From 0 to 4. */
  score: number
  className?: string
}

export function PasswordMeter({ score, className }: PasswordMeterProps) {
  // A score outside the table, such as 5 or -1, shows as weak. With score 3, segments is 3, so
  // items 1 to 3 get the good look and item 4 stays plain.
  const { look, key, segments } = levels[score] ?? weak
  return (
    <div className={clsx(styles.passwordMeter, className)}>
      <div className={styles.passwordMeterBar}>
        {[1, 2, 3, 4].map((segment) => (
          <span key={segment} className={clsx(styles.passwordMeterItem, segment <= segments && look)} />
        ))}
      </div>
      <span className={styles.passwordMeterText}>{t(key)}</span>
    </div>
  )
}
