import clsx from 'clsx'
import type { CSSProperties } from 'react'

import styles from './spinner.module.css'

/** A rotating icon of 14 pixels, unless the caller sets another size. */
export function Spinner({ className, style }: { className?: string; style?: CSSProperties }) {
  return (
    <span className={clsx(styles.spinnerIcon, className)} style={style} role="img" aria-label="Loading" />
  )
}
