/*
 * Renders a labelled textarea with an error line, a character counter and a tooltip that opens on
 * focus. The parent holds the text: it passes value in and hears of changes through the native
 * handlers, which are handed on with the other textarea props. One generated id links the textarea
 * to its error and its tooltip.
 */
import clsx from 'clsx'
import { useId } from 'react'
import type { ComponentProps, ReactNode } from 'react'

import { PopupTooltip } from '../../../foundation/overlay/overlay.ts'
import type { TooltipPosition } from '../../../foundation/overlay/overlay.ts'
import { ErrorMessage } from './field.tsx'
import { FormLabel } from './form-label.tsx'
import styles from './input.module.css'

/**
 * Narrows the native value, which may also be a number or an array, to a string, so that the
 * counter can use its length.
 */
interface TextAreaProps extends Omit<ComponentProps<'textarea'>, 'value'> {
  label?: ReactNode
  value?: string
  tooltipInfoLabel?: ReactNode
  /** Open while the text area is focused. */
  tooltip?: ReactNode
  tooltipPosition?: TooltipPosition
  errorMessage?: ReactNode
  textareaClassName?: string
}

export function TextArea(props: TextAreaProps) {
  const {
    label,
    required,
    tooltipInfoLabel,
    tooltip,
    tooltipPosition = 'right',
    errorMessage,
    ...rest
  } = props
  // The props left in native are spread after spellCheck but before the other attributes, so a
  // caller can turn spell checking on but can't replace the aria attributes set here.
  const { maxLength, value, className, textareaClassName, id, ...native } = rest
  // The error and tooltip ids are built from this even when the caller passes an id, which then
  // goes to the textarea and its label.
  const ownId = useId()
  return (
    <div className={clsx('textAreaWrapper', className)}>
      {label && (
        <FormLabel
          fieldId={id ?? ownId}
          label={label}
          required={required}
          info={id ? tooltipInfoLabel : undefined}
        />
      )}
      <textarea
        spellCheck={false}
        {...native}
        id={id ?? ownId}
        data-for={`${ownId}-tooltip`}
        value={value}
        maxLength={maxLength}
        aria-invalid={errorMessage ? true : undefined}
        aria-describedby={errorMessage ? `${ownId}-error` : undefined}
        className={clsx(styles.input, errorMessage && styles.hasError, textareaClassName)}
      />
      <div className={clsx(styles.helperTextContainer, styles.inputMessageWrapper)}>
        <span id={`${ownId}-error`} role="alert">
          {errorMessage && <ErrorMessage message={errorMessage} />}
        </span>
        {maxLength !== undefined && (
          <span className={styles.count}>{`${value?.length ?? 0} / ${maxLength}`}</span>
        )}
      </div>
      {tooltip && (
        <PopupTooltip id={`${ownId}-tooltip`} event="focus" place={tooltipPosition}>
          {tooltip}
        </PopupTooltip>
      )}
    </div>
  )
}
