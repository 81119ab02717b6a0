/*
 * Renders the full form field: label row, a box with the input element and its extras, and a place
 * for the error message. The owner holds the value; typing, stepping and clearing only report to
 * it through onChange and clearText, and the new text appears once the owner passes it back. The
 * counter, the step buttons and the clear icon work on that value, not on the content of the
 * element. The single piece of local state is the wish to see a password.
 */
import './form-input.css'
import clsx from 'clsx'
import { useId, useState } from 'react'
import type { ChangeEvent, ComponentProps, ReactNode } from 'react'

import { Enum, type NameOf } from '../../../../shared/core/enum.ts'
import { PopupTooltip } from '../../../foundation/overlay/overlay.ts'
import type { TooltipOffset, TooltipPosition } from '../../../foundation/overlay/overlay.ts'
import { CloseIcon } from '../../../icons/app/app-icons.ts'
import { ChevronIcon, Direction } from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'
import { ErrorMessage } from './field.tsx'
import { FormLabel } from './form-label.tsx'
import styles from './input.module.css'
import { stepNumber } from './number-steps.ts'
import { PasswordReveal } from './password-reveal.tsx'

/**
 * The constant and the type share a name, so one import serves for comparing values and for typing
 * props.
 */
export const IconPosition = Enum('left', 'right')
export type IconPosition = NameOf<typeof IconPosition>

export const SupportedInputType = Enum('text', 'number', 'hidden')
export type SupportedInputType = NameOf<typeof SupportedInputType>

/** The step buttons report only this part of a change event. */
export type SteppedEvent = { target: { value: string } }

/**
 * The four omitted attributes are declared anew or left out: onChange must also accept the reduced
 * event of the step buttons, and text before the field is called prefixText.
 */
export interface FormInputProps extends Omit<
  ComponentProps<'input'>,
  'type' | 'value' | 'onChange' | 'prefix'
> {
  label?: ReactNode
  type?: SupportedInputType | 'password'
  value?: string | number
  onChange?(event: ChangeEvent<HTMLInputElement> | SteppedEvent): void
  errorMessage?: ReactNode
  icon?: ReactNode
  iconPosition?: IconPosition
  prefixText?: ReactNode
  suffixText?: ReactNode
  unitHelper?: ReactNode
  /** Adds a clear icon to the field, which calls this function. */
  clearText?(): void
  /** Open while the field is focused. */
  tooltip?: ReactNode
  tooltipPosition?: TooltipPosition
  tooltipOffset?: TooltipOffset
  /** Adds an information icon with this tooltip to the label. */
  tooltipInfoLabel?: ReactNode
  isForceHiddenPassword?: boolean
  isStopPropagationClick?: boolean
}

/** A field with label, error message, units and buttons. All other props are passed to the `<input>`. */
export function Input(props: FormInputProps) {
  // The props are taken apart in stages. What is still in native at the end goes to the input
  // element, so a new prop of this component has to be taken out here or it ends up as an
  // attribute.
  const { label, type, value, onChange, errorMessage, icon, iconPosition = 'left', ...others } = props
  const { prefixText, suffixText, unitHelper, clearText, ...moreOthers } = others
  const { tooltip, tooltipPosition = 'right', tooltipOffset, tooltipInfoLabel, ...field } = moreOthers
  // className is meant for the outer wrapper, and required for the "*" in the label row.
  const { isForceHiddenPassword, isStopPropagationClick, className, required, ...attributes } = field
  const { disabled = false, id, maxLength, ...native } = attributes
  // Also the base of the tooltip and error ids, even if the caller gives the field an id of its
  // own.
  const ownId = useId()
  const [wantsShown, setWantsShown] = useState(false)
  // Derived, so the prop wins over the state: a click on the icon still records the wish, but the
  // type stays "password".
  const isShown = wantsShown && !isForceHiddenPassword
  // A missing value becomes an empty text, while the number 0 becomes "0" and counts as one
  // character.
  const text = String(value ?? '')
  const iconBox = icon && <span className="inputIcon">{icon}</span>

  function step(by: 1 | -1) {
    // native still contains min, max and step, which set the limits. A null means there is no step
    // to take, as for "More" at 10 with a max of 10, and the owner then hears nothing.
    const next = stepNumber(text, by, native)
    if (next !== null) onChange?.({ target: { value: next } })
  }

  // The alert container is rendered even without a message, because screen readers announce
  // reliably only what changes inside a live region that already exists.
  return (
    <div className={clsx('inputWrapper', className)}>
      <FormLabel
        fieldId={id ?? ownId}
        label={label}
        required={required}
        info={id ? tooltipInfoLabel : undefined}
        counter={maxLength === undefined ? undefined : `${text.length} / ${maxLength}`}
      />
      <div
        data-for={`${ownId}-tooltip`}
        className={clsx(
          styles.inputGroup,
          'inputBox',
          disabled && 'inputBoxDisabled',
          errorMessage && 'inputBoxError',
          type === 'hidden' && 'inputBoxHidden',
        )}
      >
        {iconPosition === IconPosition.left && iconBox}
        {prefixText && <span className="inputText">{prefixText}</span>}
        <input
          spellCheck={false}
          {...native}
          disabled={disabled}
          value={value}
          onChange={onChange}
          id={id ?? ownId}
          maxLength={maxLength}
          type={isShown ? 'text' : type}
          aria-invalid={errorMessage ? true : undefined}
          aria-describedby={errorMessage ? `${ownId}-error` : undefined}
          onClick={(event) => {
            if (isStopPropagationClick) event.stopPropagation()
            // This handler replaces the one from the spread, so the caller's onClick has to be
            // called here. Stopping the propagation keeps the click from the ancestors, not from
            // this call.
            native.onClick?.(event)
          }}
        />
        {unitHelper && <span className="inputText">{unitHelper}</span>}
        {type === 'number' && <Steppers disabled={disabled} onStep={step} />}
        {iconPosition === IconPosition.right && iconBox}
        {suffixText && <span className="inputText">{suffixText}</span>}
        {clearText && !disabled && <ClearButton isHidden={text === ''} onClear={clearText} />}
        {type === 'password' && <PasswordReveal isShown={isShown} onToggle={() => setWantsShown(!isShown)} />}
        {tooltip && (
          <PopupTooltip id={`${ownId}-tooltip`} event="focus" place={tooltipPosition} offset={tooltipOffset}>
            {tooltip}
          </PopupTooltip>
        )}
      </div>
      <div id={`${ownId}-error`} className={styles.helperTextContainer} role="alert">
        {errorMessage && <ErrorMessage message={errorMessage} />}
      </div>
    </div>
  )
}

/**
 * The button type keeps a click from submitting a surrounding form. onClear is called without the
 * event, so clearText gets no arguments.
 */
function ClearButton({ isHidden, onClear }: { isHidden: boolean; onClear(): void }) {
  return (
    <button
      type="button"
      className={clsx('iconButton inputClear', isHidden && 'inputClearHidden')}
      title={t('common.clear')}
      onClick={() => onClear()}
    >
      <CloseIcon size={14} />
    </button>
  )
}

/** Skipped by the Tab key, because the arrow keys do the same in the field. */
function Steppers({ disabled, onStep }: { disabled: boolean; onStep(by: 1 | -1): void }) {
  // Builds both buttons, which differ in title, sign and arrow alone.
  const step = (title: string, by: 1 | -1, iconDirection: Direction) => (
    <button
      type="button"
      tabIndex={-1}
      title={title}
      className="iconButton inputStep"
      disabled={disabled}
      onClick={() => onStep(by)}
    >
      <ChevronIcon size={12} useDefaultColor={false} iconDirection={iconDirection} />
    </button>
  )
  return (
    <span className="inputSteppers">
      {step('More', 1, Direction.up)}
      {step('Less', -1, Direction.down)}
    </span>
  )
}
