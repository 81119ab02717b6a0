import clsx from 'clsx'
import type { ReactNode } from 'react'

import styles from './read-text.module.css'

interface ReadTextProps {
  /** What a screen reader calls it. The keyboard scrolls it, so it can have the focus. */
  label: string
  children?: ReactNode
  /** Arguments, JSON, stacks: evenly wide letters. */
  isCode?: boolean
}

/** A text that is only read is hollow. A `TextArea` takes its place while it is edited. */
export const ReadText = ({ label, children, isCode = false }: ReadTextProps) => (
  <div role="group" aria-label={label} tabIndex={0} className={clsx(styles.text, isCode && styles.isCode)}>
    {children}
  </div>
)
