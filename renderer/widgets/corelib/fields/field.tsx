/*
 * Renders a labelled input element whose helper text is treated as an error: it marks the element
 * invalid, is linked to it by id and is announced as an alert. The element's id travels through
 * FieldIdContext to the label slot, and a password's revealed state lives in Input. Labels and
 * messages come from other modules and are exported again here, so callers can import the whole
 * set from one place.
 */
import clsx from 'clsx'
import { useId, useState } from 'react'
import type { ComponentProps, ReactNode, Ref } from 'react'

import type { TooltipOffset, TooltipPosition } from '../../../foundation/overlay/overlay.ts'
import { FieldIdContext } from './field-id.ts'
import { HelperText } from './input-container.tsx'
import type { HelperTextProps } from './input-container.tsx'
import styles from './input.module.css'
import { PasswordReveal } from './password-reveal.tsx'
import { CorelibTooltip } from '../texts/tooltip.tsx'

export { InputContainer } from './input-container.tsx'
export { ErrorMessage, InputLabel } from './input-label.tsx'

/**
 * Callers pass hasError in inputProps.className, as a helper text alone does not add this class.
 */
export const InputStyles = { input: styles.input, hasError: styles.hasError }

interface FieldProps extends ComponentProps<'input'> {
  tooltip?: ReactNode
  tooltipPosition?: TooltipPosition
  tooltipParentClassName?: string
  tooltipOffset?: TooltipOffset
}

interface InputProps extends HelperTextProps {
  inputLabel?: ReactNode
  /** Props of the `<input>`, and its tooltip. */
  inputProps?: FieldProps
  /** The type of the `<input>`. A "password" in `inputProps` also adds the icon that reveals it. */
  type?: string
  disabled?: boolean
  /** Shown after the field. */
  rightIcon?: ReactNode
  /** Opens the tooltip when the field is focused, instead of hovered. */
  isShowTooltipOnFocus?: boolean
  ref?: Ref<HTMLInputElement>
}

export function Input(props: InputProps) {
  const { inputLabel, inputProps = {}, type, helperText, helperTextProps, disabled, rightIcon, ref } = props
  const { tooltip, tooltipPosition = 'right', tooltipParentClassName, tooltipOffset, ...native } = inputProps
  const id = useId()
  const helperId = useId()
  const [isShown, setIsShown] = useState(false)
  // Looks at inputProps only. The separate type prop sets the element's type without adding the
  // reveal icon.
  const isPassword = native.type === 'password'

  // aria-invalid and aria-describedby depend on the same helper text, so both disappear with it.
  // They stand before the spread, which lets inputProps replace them.
  const field = (
    <div className={styles.fieldBox}>
      <input
        spellCheck={false}
        id={id}
        aria-describedby={helperText ? helperId : undefined}
        aria-invalid={helperText ? true : undefined}
        disabled={disabled}
        {...native}
        ref={ref}
        type={type ?? (isPassword && isShown ? 'text' : native.type)}
        className={clsx(styles.input, (isPassword || rightIcon) && styles.withRightIcon, native.className)}
      />
      {isPassword && <PasswordReveal isShown={isShown} onToggle={() => setIsShown(!isShown)} />}
      {rightIcon && <span className={styles.iconRight}>{rightIcon}</span>}
    </div>
  )

  // Without isShowTooltipOnFocus the inner spread adds nothing, and the tooltip keeps its own
  // opening event and delay.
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
        <HelperText id={helperId} role="alert" {...helperTextProps}>
          {helperText}
        </HelperText>
      )}
    </div>
  )
}
