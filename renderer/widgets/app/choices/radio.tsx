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
  /** In place of a label, for screen readers: what the row of a table is about. */
  name?: string
  /** Stands after the label. */
  children?: ReactNode
  className?: string
}

/** Only the circle takes clicks: what stands beside it may hold controls of its own. */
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
  /** What the choice is about, for screen readers. */
  name: string
  isColumn?: boolean
  /** In place of the usual layout. */
  className?: string
  children: ReactNode
}

export const RadioGroup = ({ name, isColumn = false, className, children }: RadioGroupProps) => (
  <div
    role="radiogroup"
    // A label may stand over it.
    id={useFieldId()}
    aria-label={name}
    className={className ?? clsx(styles.group, isColumn && styles.column)}
    onKeyDown={leadOn}
  >
    {children}
  </div>
)

const steps: Partial<Record<string, number>> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }

/** The arrow keys lead from choice to choice and leave it to the blank to choose: some open a dialog. */
function leadOn(event: KeyboardEvent<HTMLElement>): void {
  const radios = [...event.currentTarget.querySelectorAll<HTMLElement>('[role=radio]:not(:disabled)')]
  const place = radios.findIndex((radio) => radio === event.target)
  const step = steps[event.key]
  if (place < 0 || !step) return
  event.preventDefault()
  radios.at((place + step) % radios.length)?.focus()
}
