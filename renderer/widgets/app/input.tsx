import clsx from 'clsx'
import { useId } from 'react'
import type { ComponentProps, ReactNode, Ref } from 'react'

import { InfoCircleIcon } from '../../icons/core/core-icons.ts'
import { FieldIdContext, labelIdOf, useFieldId } from '../corelib/field-id.ts'
import { HelperText } from '../corelib/input-container.tsx'
import type { HelperTextProps } from '../corelib/input-container.tsx'
import styles from './input.module.css'
import { OverflowTooltip } from './popup-tooltip.tsx'
import { TypographyStyles } from './typography.ts'

export { InputContainer } from '../corelib/input-container.tsx'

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

interface InputLabelProps {
  label?: ReactNode
  required?: boolean
  /** "inputLabelName" selects the stronger look of a label. */
  className?: string
  count?: number
  maxLength?: number
  tooltip?: ReactNode
}

export function InputLabel({ label, required, className, count, maxLength, tooltip }: InputLabelProps) {
  const fieldId = useFieldId()
  const tooltipId = useId()
  const isNameLook = className === 'inputLabelName'
  return (
    <div className={clsx(styles.labelWrapper, isNameLook ? styles.inputLabelName : className)}>
      <label id={fieldId && labelIdOf(fieldId)} htmlFor={fieldId} className={styles.label}>
        {label}
        {required && <span className={styles.required}>*</span>}
      </label>
      {tooltip && (
        <>
          <span
            data-for={tooltipId}
            tabIndex={0}
            role="img"
            aria-label="Information"
            className={styles.infoAnchor}
          >
            <InfoCircleIcon size={14} />
          </span>
          <OverflowTooltip id={tooltipId}>{tooltip}</OverflowTooltip>
        </>
      )}
      {count !== undefined && maxLength !== undefined && (
        <span className={styles.count}>{`${count} / ${maxLength}`}</span>
      )}
    </div>
  )
}

export function ErrorMessage({ message, className }: { message?: ReactNode; className?: string }) {
  return <div className={clsx(TypographyStyles.regularP3, styles.errorMessage, className)}>{message}</div>
}
