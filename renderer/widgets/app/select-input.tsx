import clsx from 'clsx'
import { useId } from 'react'
import type { ReactNode } from 'react'

import { FieldIdContext } from '../corelib/field-id.ts'
import { SelectControl } from '../corelib/select-control.tsx'
import type { SelectControlProps, SelectOption } from '../corelib/select-control.tsx'
import styles from '../corelib/input.module.css'
import { ErrorMessage, InputLabel } from './input.tsx'

export {
  defaultSelectOptionValue,
  LoadMoreOption,
  MenuPosition,
  OptionComponent,
} from '../corelib/select-control.tsx'

interface SelectInputProps<Option> extends SelectControlProps<Option> {
  label?: ReactNode
  tooltipInfoLabel?: ReactNode
  noBorder?: boolean
  errorMessage?: ReactNode
}

export function SelectInput<Option extends SelectOption>(props: SelectInputProps<Option>) {
  const { label, required, tooltipInfoLabel, noBorder, errorMessage, className, ...control } = props
  const ownId = useId()
  const inputId = control.inputId ?? `${ownId}-input`
  const isBare = control.creatableSelect && control.isCreatableOptionsDisabled
  return (
    <div
      className={clsx(
        'selectInputContainer',
        errorMessage && 'hasError',
        noBorder && !control.creatableSelect && 'noBorder',
        className,
      )}
    >
      {label && (
        <FieldIdContext value={inputId}>
          <InputLabel label={label} required={required} tooltip={tooltipInfoLabel} />
        </FieldIdContext>
      )}
      <SelectControl {...control} inputId={inputId} hasIndicator={!isBare} />
      <div className={styles.helperTextContainer} role="alert">
        {errorMessage && <ErrorMessage message={errorMessage} />}
      </div>
    </div>
  )
}
