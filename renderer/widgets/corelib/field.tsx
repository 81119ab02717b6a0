/*
 * Builds a text field from separate parts: a label slot, an input element with optional icons and
 * tooltip, and a helper text below. Input creates an id per instance, puts it on the element and
 * provides it through FieldIdContext, so that an InputLabel rendered in the label slot can point
 * its htmlFor there. The provider wraps just the label, as the element gets its id directly. Input
 * also holds the state that says whether a password is revealed, while InputLabel and ErrorMessage
 * keep no state of their own.
 */
import clsx from 'clsx'
import { useId, useState } from 'react'
import type { ComponentProps, ReactNode, Ref } from 'react'

import type { TooltipOffset, TooltipPosition } from '../../foundation/overlay/overlay.ts'
import { InfoCircleIcon, WarningCircleIcon } from '../../icons/core/core-icons.ts'
import { FieldIdContext, useFieldId } from './field-id.ts'
import { HelperText } from './input-container.tsx'
import type { HelperTextProps } from './input-container.tsx'
import styles from './input.module.css'
import { PasswordReveal } from './password-reveal.tsx'
import { CorelibTooltip } from './tooltip.tsx'

export { InputContainer } from './input-container.tsx'

export const InputStyles = { input: styles.input, hasError: styles.hasError }

/**
 * Input takes the four tooltip props out before the rest reaches the input element, which does not
 * know them as attributes.
 */
interface FieldProps extends ComponentProps<'input'> {
  tooltip?: ReactNode
  tooltipPosition?: TooltipPosition
  tooltipParentClassName?: string
  tooltipOffset?: TooltipOffset
}

interface InputProps extends HelperTextProps {
  inputLabel?: ReactNode
  /** For the text element, and its tooltip. */
  inputProps?: FieldProps
  disabled?: boolean
  /** Drawn after the field. */
  rightIcon?: ReactNode
  /** The tooltip opens with the focus instead of the pointer. */
  isShowTooltipOnFocus?: boolean
  ref?: Ref<HTMLInputElement>
}

export function Input(props: InputProps) {
  const { inputLabel, inputProps = {}, helperText, helperTextProps, disabled, rightIcon, ref } = props
  const { tooltip, tooltipPosition = 'right', tooltipParentClassName, tooltipOffset, ...native } = inputProps
  const id = useId()
  const helperId = useId()
  const [isShown, setIsShown] = useState(false)
  // Read from the requested type, not from the type on the element. The reveal icon therefore
  // stays after the element has become a text field, and the password can be hidden again.
  const isPassword = native.type === 'password'

  // The place of the spread decides who wins. Attributes before it, such as id and disabled, are
  // defaults that inputProps can replace; ref, type and className come after it and are settled
  // here, so the caller's class has to be merged by hand.
  const field = (
    <div className={styles.fieldBox}>
      <input
        spellCheck={false}
        id={id}
        aria-describedby={helperText ? helperId : undefined}
        disabled={disabled}
        {...native}
        ref={ref}
        type={isPassword && isShown ? 'text' : native.type}
        className={clsx(styles.input, (isPassword || rightIcon) && styles.withRightIcon, native.className)}
      />
      {isPassword && <PasswordReveal isShown={isShown} onToggle={() => setIsShown(!isShown)} />}
      {rightIcon && <span className={styles.iconRight}>{rightIcon}</span>}
    </div>
  )

  // A caller's own id wins in the spread above, so the label must be given the same choice; with
  // the generated id alone it would point at no element.
  return (
    <div className={styles.field}>
      <FieldIdContext value={native.id ?? id}>{inputLabel}</FieldIdContext>
      {tooltip ? (
        <CorelibTooltip
          id={`${id}-tooltip`}
          content={tooltip}
          place={tooltipPosition}
          offset={tooltipOffset}
          parentClassName={tooltipParentClassName}
          {...(props.isShowTooltipOnFocus && { event: 'focus', delayShow: 0 })}
        >
          {field}
        </CorelibTooltip>
      ) : (
        field
      )}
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
  color?: string
  fontSize?: number | string
}

export function InputLabel(props: InputLabelProps) {
  const { label, required, className, count, maxLength, tooltip, color, fontSize } = props
  // Undefined when no FieldIdContext surrounds the label, which then has no htmlFor.
  const fieldId = useFieldId()
  const tooltipId = useId()
  // This one name is exchanged for the class of the CSS module; other class names are passed on
  // unchanged.
  const isNameLook = className === 'inputLabelName'
  // The counter compares with undefined, so a count of 0 and a maxLength of 80 still show "0 /
  // 80". If either is left out, there is no counter.
  return (
    <div className={clsx(styles.labelWrapper, isNameLook ? styles.inputLabelName : className)}>
      {label && (
        <label htmlFor={fieldId} className={styles.label} style={{ color, fontSize }}>
          {label}
          {required && <span className={styles.required}>*</span>}
        </label>
      )}
      {tooltip && (
        <CorelibTooltip id={tooltipId} content={tooltip} place="right" parentClassName={styles.infoAnchor}>
          <span tabIndex={0} role="img" aria-label="Information">
            <InfoCircleIcon size={14} />
          </span>
        </CorelibTooltip>
      )}
      {count !== undefined && maxLength !== undefined && (
        <span className={styles.count}>{`${count} / ${maxLength}`}</span>
      )}
    </div>
  )
}

export function ErrorMessage({ message, className }: { message?: ReactNode; className?: string }) {
  return (
    <div className={clsx(styles.errorMessage, className)}>
      <WarningCircleIcon size={16} svgClassName={styles.warningIcon} />
      <span className={styles.errorMessageText}>{message}</span>
    </div>
  )
}
