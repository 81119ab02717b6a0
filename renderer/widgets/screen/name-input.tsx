import clsx from 'clsx'
import type { ReactNode, Ref } from 'react'

import { ErrorMessage, Input, InputLabel, InputStyles } from '../corelib/fields/field.tsx'

interface NameInputProps {
  label: string
  value: string
  onChange(text: string): void
  maxLength: number
  /** Says how much of its room is taken. */
  isCounted?: boolean
  required?: boolean
  placeholder?: string | undefined
  autoFocus?: boolean
  /** Behind an information icon after the label. */
  tooltip?: ReactNode
  /** What is wrong with it. */
  error?: ReactNode
  ref?: Ref<HTMLInputElement>
}

/** A name, or another text of one line that has only so much room. */
export function NameInput(props: NameInputProps) {
  const { label, value, onChange, maxLength, isCounted = true, required = false, tooltip, error, ref } = props
  return (
    <Input
      ref={ref}
      inputLabel={
        <InputLabel
          label={label}
          required={required}
          tooltip={tooltip}
          {...(isCounted && { count: value.length, maxLength })}
        />
      }
      inputProps={{
        autoFocus: props.autoFocus,
        value,
        maxLength,
        placeholder: props.placeholder,
        className: clsx(error && InputStyles.hasError),
        onChange: ({ target }) => onChange(target.value),
      }}
      helperText={error && <ErrorMessage message={error} />}
    />
  )
}
