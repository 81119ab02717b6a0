import clsx from 'clsx'

import { ErrorMessage, Input, InputLabel, InputStyles } from '../../widgets/screen/screen.ts'

const MAX_LENGTH = 65

interface ShortTextInputProps {
  label: string
  placeholder: string
  value: string
  onChange(text: string): void
  /** Says how much is typed. */
  isCounted?: boolean
  autoFocus?: boolean
  fault?: string | null
}

/** What names a device or a group, or says where it is. */
export const ShortTextInput = ({ label, isCounted, fault, onChange, ...field }: ShortTextInputProps) => (
  <Input
    inputLabel={
      <InputLabel
        label={label}
        required
        {...(isCounted && { count: field.value.length, maxLength: MAX_LENGTH })}
      />
    }
    inputProps={{
      ...field,
      maxLength: MAX_LENGTH,
      className: clsx(fault && InputStyles.hasError),
      onChange: ({ target }) => onChange(target.value),
    }}
    helperText={fault && <ErrorMessage message={fault} />}
  />
)
