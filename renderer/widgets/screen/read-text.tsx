import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './read-text.module.css'

interface ReadTextProps {
  /** The name for screen readers. The box can be focused, so that the keyboard can scroll it. */
  label: string
  children?: ReactNode
  /** For arguments, JSON and stack traces: uses a monospaced font. */
  isCode?: boolean
}

/** A read-only text in an outlined box. Replace it by a `TextArea` for editing. */
export const ReadText = ({ label, children, isCode = false }: ReadTextProps) => (
  <div role="group" aria-label={label} tabIndex={0} className={clsx(styles.text, isCode && styles.isCode)}>
    {children}
  </div>
)
