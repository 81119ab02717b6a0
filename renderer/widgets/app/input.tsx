import clsx from 'clsx'
import { useId } from 'react'
import type { ComponentProps, ReactNode, Ref } from 'react'

import { FieldIdContext } from '../corelib/field-id.ts'
import { HelperText } from '../corelib/input-container.tsx'
import type { HelperTextProps } from '../corelib/input-container.tsx'
import styles from './input.module.css'

export { InputContainer } from '../corelib/input-container.tsx'
export { ErrorMessage, InputLabel } from '../corelib/input-label.tsx'

export const InputStyles = { input: styles.input, hasError: styles.hasError }

interface InputProps extends HelperTextProps {
  inputLabel?: ReactNode
  /** For the text element. */
  inputProps?: ComponentProps<'input'>
  type?: string
  disabled?: boolean
  ref?: Ref<HTMLInputElement>
}

export function Input(props: InputProps) {
  const { inputLabel, inputProps = {}, type, helperText, helperTextProps, disabled, ref } = props
  const id = useId()
  const helperId = useId()
  return (
    <div>
      <FieldIdContext value={inputProps.id ?? id}>{inputLabel}</FieldIdContext>
      <input
        spellCheck={false}
        id={id}
        aria-describedby={helperText ? helperId : undefined}
        disabled={disabled}
        {...inputProps}
        ref={ref}
        type={type}
        className={clsx(styles.input, inputProps.className)}
      />
      {helperText && (
        <HelperText id={helperId} {...helperTextProps}>
          {helperText}
        </HelperText>
      )}
    </div>
  )
}
