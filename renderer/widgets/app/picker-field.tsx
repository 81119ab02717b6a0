/*
 * Draws a read-only input with a popup anchored to its box. A click or key opens the popup, and
 * the caller's children receive a close function to call after a pick. The shown state lives here;
 * the isOpen prop can open the popup, but setting it to false does not close it.
 */
import clsx from 'clsx'
import { useId, useRef, useState } from 'react'
import type { ReactNode } from 'react'

import { FieldIdContext } from '../corelib/field-id.ts'
import { anchorStyle, openByKey, Popup } from '../corelib/popup.tsx'
import { InputGroup } from './input-group.tsx'
import { InputLabel, InputStyles } from './input.tsx'

export interface PickerFieldProps {
  label?: ReactNode
  required?: boolean
  disabled?: boolean
  /** Turning it on opens the picker. */
  isOpen?: boolean
  /** Called with false when the picker closes. */
  setIsOpen?(isOpen: boolean): void
  className?: string
}

interface Props extends PickerFieldProps {
  icon: ReactNode
  placeholder: string
  text: string
  children(close: () => void): ReactNode
}

/** A field that cannot be typed into, and opens what its value is picked from. */
export function PickerField(props: Props) {
  const { label, required, disabled, isOpen = false, setIsOpen, icon, placeholder, text, children } = props
  const [isShown, setIsShown] = useState(isOpen)
  // Remembers the prop from the last render, so that only a change from false to true opens the
  // picker. If the parent leaves isOpen true after a close, the picker stays closed.
  const [wasOpen, setWasOpen] = useState(isOpen)
  const box = useRef<HTMLDivElement>(null)
  const id = useId()

  // Updating wasOpen here makes the condition false on the repeated render, which prevents an
  // endless loop.
  if (isOpen !== wasOpen) {
    setWasOpen(isOpen)
    if (isOpen) setIsShown(true)
  }

  // Reports only closing; opening by click or key is not passed to setIsOpen.
  function close() {
    setIsShown(false)
    setIsOpen?.(false)
  }

  return (
    <div className={props.className}>
      {label && (
        <FieldIdContext value={id}>
          <InputLabel label={label} required={required} />
        </FieldIdContext>
      )}
      <div ref={box} style={anchorStyle(id)}>
        <InputGroup disabled={disabled} isActive={isShown}>
          {icon}
          <input
            id={id}
            className={clsx(InputStyles.input)}
            readOnly
            aria-haspopup="dialog"
            aria-label={label ? undefined : placeholder}
            placeholder={placeholder}
            disabled={disabled}
            value={text}
            onClick={() => setIsShown(true)}
            onKeyDown={openByKey(() => setIsShown(true))}
          />
        </InputGroup>
      </div>
      {isShown && !disabled && (
        <Popup anchor={box} name={id} onClose={close}>
          {children(close)}
        </Popup>
      )}
    </div>
  )
}
