/*
 * Draws the outlined box around the password and search inputs, and turns the box itself into a
 * button when it gets a click handler.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'

import { canBeCut } from '../../cut-texts/can-be-cut.tsx'
import { clickByKey } from '../click-by-key.ts'
import styles from '../../corelib/fields/input.module.css'

export const InputGroupStyles = {
  outline: styles.outline,
  outlineOnHover: styles.outlineOnHover,
  disabled: styles.disabled,
  clickable: styles.clickable,
  padding6px8px: styles.padding6px8px,
  padding0: styles.padding0,
  height36px: styles.height36px,
}

interface InputGroupProps {
  children?: ReactNode
  className?: string
  onClick?(): void
  disabled?: boolean
  isActive?: boolean
}

/** A box that looks like a field and contains other controls. */
export function InputGroup({ children, className, onClick, disabled, isActive }: InputGroupProps) {
  // Disabling removes the role, the tab stop and both handlers together, so a disabled box no
  // longer acts as a button. When this is false, the spread below adds nothing. A div has no
  // keyboard activation of its own, which is why clickByKey comes along with the click handler.
  const isClickable = onClick !== undefined && !disabled
  return (
    <div
      className={clsx(
        styles.inputGroup,
        styles.outline,
        isClickable && [styles.clickable, styles.outlineOnHover],
        disabled && styles.disabled,
        isActive && styles.active,
        className,
      )}
      {...(isClickable && { role: 'button', tabIndex: 0, onClick: () => onClick(), onKeyDown: clickByKey })}
    >
      {canBeCut(children)}
    </div>
  )
}
