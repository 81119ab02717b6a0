import clsx from 'clsx'
import type { ReactNode, Ref } from 'react'

import { ErrorMessage, Input, InputLabel, InputStyles } from '../corelib/fields/field.tsx'

interface NameInputProps {
  label: string
  value: string
  onChange(text: string): void
  maxLength: number
  /** Shows how many of the allowed characters are used. */
  isCounted?: boolean
  required?: boolean
  placeholder?: string | undefined
  autoFocus?: boolean
  /** Adds an information icon with this tooltip to the label. */
  tooltip?: ReactNode
  /** The error message. */
  error?: ReactNode
  ref?: Ref<HTMLInputElement>
}

/** A field for a name, or for another short text with a maximum length. */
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
