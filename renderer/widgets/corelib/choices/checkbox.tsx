import './checkbox.css'
import clsx from 'clsx'
import { useId } from 'react'
import type { ReactNode } from 'react'

import { Enum, type NameOf } from '../../../../shared/core/enum.ts'
import { Checkbox as CheckboxBox, CheckboxIndeterminate } from '../../app/choices/checkbox.tsx'

export const CheckboxVariant = Enum('dark', 'light')
export type CheckboxVariant = NameOf<typeof CheckboxVariant>

export interface CheckboxProps {
  label?: ReactNode
  className?: string
  checked?: boolean
  onChange?(isChecked: boolean): void
  disabled?: boolean
  /** Shows a bar, unless the checkbox is checked. */
  indeterminate?: boolean
  dataQaId?: string
  dataQaProps?: string
  /** A class name by which the analytics identifies this checkbox. */
  analyticsId?: string
}

/** The whole row is clickable. */
export const Checkbox = (props: CheckboxProps) => <CheckboxRow {...props} isRowClickable />

/** Only the box and its label are clickable, not the rest of the row. */
export const CheckboxNotFullClickable = (props: CheckboxProps) => (
  <CheckboxRow {...props} isRowClickable={false} />
)

interface CheckboxRowProps extends CheckboxProps {
  isRowClickable: boolean
}

function CheckboxRow(props: CheckboxRowProps) {
  const { label, className, checked = false, onChange, disabled = false, indeterminate = false } = props
  const { dataQaId, dataQaProps, analyticsId, isRowClickable } = props
  const labelId = useId()
  const toggle = () => {
    if (!disabled) onChange?.(!checked)
  }
  const onPart = isRowClickable ? undefined : toggle
  return (
    <div
      className={clsx(
        'checkboxWrapper',
        checked && 'checked',
        disabled && 'disabled',
        !isRowClickable && 'notClickable',
        className,
      )}
      data-qa-id={dataQaId}
      data-qa-props={dataQaProps}
      onClick={isRowClickable ? toggle : undefined}
    >
      <CheckboxBox
        value={checked || (indeterminate && CheckboxIndeterminate)}
        aria-labelledby={label ? labelId : undefined}
        disabled={disabled}
        className={analyticsId}
        onClick={onPart}
      />
      {label && (
        <span id={labelId} className={clsx('checkboxLabel', analyticsId)} onClick={onPart}>
          {label}
        </span>
      )}
    </div>
  )
}
