/*
 * Draws a horizontal rule with the separator role. `LineDividerStyles` holds the paddings that a
 * caller can pass as `className`.
 */
import clsx from 'clsx'

import styles from './line-divider.module.css'

export const LineDividerStyles = {
  padded16: styles.padded16,
  paddedBottom16: styles.paddedBottom16,
  paddedTop16: styles.paddedTop16,
}

export function LineDivider({ className }: { className?: string }) {
  return <div role="separator" className={clsx(styles.lineDivider, className)} />
}
