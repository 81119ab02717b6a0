/*
 * Draws a radio button as a real button beside its label, and a group that lays such buttons out.
 * Neither keeps a state: the parent passes `checked` and changes it in `onClick`.
 */
import clsx from 'clsx'
import { useId } from 'react'
import type { ReactNode } from 'react'

import styles from './radio.module.css'

interface RadioProps {
  checked?: boolean
  disabled?: boolean
  onClick?(): void
  label?: ReactNode
  /** Stands after the label. */
  children?: ReactNode
  className?: string
}

/** Only the circle takes clicks: what stands beside it may hold controls of its own. */
export function Radio({ checked = false, disabled, onClick, label, children, className }: RadioProps) {
  // Ties the button to its name. With a label the id stands on the label, and the children stay
  // out of the name; without one the children become the name.
  const labelId = useId()
  return (
    <div className={clsx(styles.radio, checked && styles.checked, disabled && styles.disabled, className)}>
      <button
        type="button"
        role="radio"
        aria-checked={checked}
        aria-labelledby={labelId}
        disabled={disabled}
        className={styles.radioButton}
        onClick={() => onClick?.()}
      />
      {label && <label id={labelId}>{label}</label>}
      {label ? children : children && <span id={labelId}>{children}</span>}
    </div>
  )
}

export function RadioGroup({ isColumn = false, children }: { isColumn?: boolean; children: ReactNode }) {
  return (
    <div role="radiogroup" className={clsx(styles.group, isColumn && styles.column)}>
      {children}
    </div>
  )
}
