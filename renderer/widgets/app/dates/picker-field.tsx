import { useId, useRef, useState } from 'react'
import type { KeyboardEvent, ReactNode } from 'react'

import { FieldIdContext } from '../../corelib/fields/field-id.ts'
import { ErrorMessage } from '../../corelib/fields/field.tsx'
import { Popup } from '../../corelib/dialogs/popup.tsx'
import { InputGroup } from '../fields/input-group.tsx'
import { InputLabel, InputStyles } from '../fields/input.tsx'
import inputStyles from '../../corelib/fields/input.module.css'

interface PickerBoxProps {
  label?: ReactNode
  required?: boolean
  disabled?: boolean
  errorMessage?: ReactNode
  className?: string
  isOpen: boolean
  setIsOpen(isOpen: boolean): void
  /** Shown before the text. */
  icon?: ReactNode
  /** Shown at the end of the field. */
  mark?: ReactNode
  placeholder?: string
  text: string
  /** The calendar or list in the popup. */
  children: ReactNode
}

/** A read-only field that opens a popup in which its value is picked. */
export function PickerBox(props: PickerBoxProps) {
  const { label, required, disabled = false, errorMessage, isOpen, setIsOpen, placeholder } = props
  const field = useRef<HTMLDivElement>(null)
  const id = useId()

  function openByKey(event: KeyboardEvent) {
    if (event.key !== 'Enter' && event.key !== 'ArrowDown') return
    // Otherwise the same key press would also click the element that gets the focus in the popup.
    event.preventDefault()
    setIsOpen(true)
  }

  return (
    <div className={props.className}>
      {label && (
        <FieldIdContext value={id}>
          <InputLabel label={label} required={required} />
        </FieldIdContext>
      )}
      <div ref={field} onClick={() => !disabled && setIsOpen(!isOpen)}>
        <InputGroup
          disabled={disabled}
          isActive={isOpen}
          className={errorMessage ? inputStyles.hasError : undefined}
        >
          {props.icon}
          <input
            id={id}
            className={InputStyles.input}
            readOnly
            aria-haspopup="dialog"
            aria-label={label ? undefined : placeholder}
            placeholder={placeholder}
            disabled={disabled}
            value={props.text}
            onKeyDown={openByKey}
          />
          {props.mark}
        </InputGroup>
      </div>
      {isOpen && !disabled && (
        <Popup anchor={field} onClose={() => setIsOpen(false)}>
          {props.children}
        </Popup>
      )}
      {errorMessage && (
        <div className={inputStyles.helperTextContainer} role="alert">
          <ErrorMessage message={errorMessage} />
        </div>
      )}
    </div>
  )
}

export interface PickerFieldProps {
  label?: ReactNode
  required?: boolean
  disabled?: boolean
  /** Changing it to true opens the picker. */
  isOpen?: boolean
  /** Called with false when the picker closes. */
  setIsOpen?(isOpen: boolean): void
  errorMessage?: ReactNode
  className?: string
}

interface Props extends PickerFieldProps {
  icon?: ReactNode
  mark?: ReactNode
  placeholder: string
  text: string
  children(close: () => void): ReactNode
}

/** Opens when it is clicked, and whenever its owner sets `isOpen`. */
export function PickerField({ isOpen = false, setIsOpen, children, ...box }: Props) {
  const [isShown, setIsShown] = useState(isOpen)
  const [wasOpen, setWasOpen] = useState(isOpen)

  if (isOpen !== wasOpen) {
    setWasOpen(isOpen)
    if (isOpen) setIsShown(true)
  }

  function show(next: boolean) {
    setIsShown(next)
    if (!next) setIsOpen?.(false)
  }

  return (
    <PickerBox {...box} isOpen={isShown} setIsOpen={show}>
      {children(() => show(false))}
    </PickerBox>
  )
}
