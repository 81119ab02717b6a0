import clsx from 'clsx'
import { useId } from 'react'
import type { KeyboardEvent, ReactNode } from 'react'

import { useFieldId } from '../../corelib/fields/field-id.ts'
import styles from './radio.module.css'

interface RadioProps {
  checked?: boolean
  disabled?: boolean
  onClick?(): void
  label?: ReactNode
  /** For screen readers, instead of a label: for example what the table row is about. */
  name?: string
  /** Shown after the label. */
  children?: ReactNode
  className?: string
}

/** Only the circle is clickable, because the content beside it may have its own controls. */
export function Radio({ checked = false, disabled, onClick, label, name, children, className }: RadioProps) {
  const labelId = useId()
  return (
    <div className={clsx(styles.radio, checked && styles.checked, disabled && styles.disabled, className)}>
      <button
        type="button"
        role="radio"
        aria-checked={checked}
        aria-label={name}
        aria-labelledby={name ? undefined : labelId}
        disabled={disabled}
        className={styles.radioButton}
        onClick={() => onClick?.()}
      />
      {label && <label id={labelId}>{label}</label>}
      {label ? children : children && <span id={labelId}>{children}</span>}
    </div>
  )
}

interface RadioGroupProps {
  /** What the member is choosing, for screen readers. */
  name: string
  isColumn?: boolean
  /** Replaces the default layout. */
  className?: string
  children: ReactNode
}

export const RadioGroup = ({ name, isColumn = false, className, children }: RadioGroupProps) => (
  <div
    role="radiogroup"
    // For an `InputLabel` above the group.
    id={useFieldId()}
    aria-label={name}
    className={className ?? clsx(styles.group, isColumn && styles.column)}
    onKeyDown={leadOn}
  >
    {children}
  </div>
)

const steps: Partial<Record<string, number>> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }

/** The arrow keys only move the focus, and the space bar chooses: some choices open a dialog. */
function leadOn(event: KeyboardEvent<HTMLElement>): void {
  const radios = [...event.currentTarget.querySelectorAll<HTMLElement>('[role=radio]:not(:disabled)')]
  const place = radios.findIndex((radio) => radio === event.target)
  const step = steps[event.key]
  if (place < 0 || !step) return
  event.preventDefault()
  radios.at((place + step) % radios.length)?.focus()
}
