import clsx from 'clsx'
import { useId } from 'react'
import type { ReactNode } from 'react'

import { ErrorMessage } from '../fields/field.tsx'
import { FormLabel } from '../fields/form-label.tsx'
import styles from '../fields/input.module.css'
import { SelectControl } from './select-control.tsx'
import type { SelectOption } from './select-options.ts'
import type { SelectControlProps } from './select-props.ts'

export { MenuPosition } from './select-control.tsx'
export { OptionComponent } from './select-menu.tsx'
export { defaultSelectOptionValue, LoadMoreOption } from './select-options.ts'

export const generateOption = <Label, Value>(label: Label, value: Value) => ({ label, value })

interface SelectInputProps<Option> extends SelectControlProps<Option> {
  id?: string
  label?: ReactNode
  required?: boolean
  /** Adds an information icon with this tooltip to the label. */
  tooltipInfoLabel?: ReactNode
  noBorder?: boolean
  errorMessage?: ReactNode
  className?: string
}

export function SelectInput<Option extends SelectOption>(props: SelectInputProps<Option>) {
  const { id, label, required, tooltipInfoLabel, noBorder, errorMessage, className, ...control } = props
  const ownId = useId()
  const inputId = control.inputId ?? ownId
  return (
    <div
      id={id}
      className={clsx('selectInputContainer', errorMessage && 'hasError', noBorder && 'noBorder', className)}
    >
      {label && <FormLabel fieldId={inputId} label={label} required={required} info={tooltipInfoLabel} />}
      <SelectControl {...control} inputId={inputId} aria-label={label ? undefined : control.placeholder} />
      <div className={styles.helperTextContainer} role="alert">
        {errorMessage && <ErrorMessage message={errorMessage} />}
      </div>
    </div>
  )
}
