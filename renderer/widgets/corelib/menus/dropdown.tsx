import './dropdown.css'
import '../../menu.css'
import clsx from 'clsx'
import { useEffect, useEffectEvent, useId, useRef } from 'react'
import type { ComponentProps, ReactNode, RefObject } from 'react'

import { Floating, isClickInside } from '../../../foundation/overlay/overlay.ts'
import { CLICK_DATA_ATTRIBUTE } from '../../../foundation/vocabulary/click-data.ts'
import { CheckIcon } from '../../../icons/app/app-icons.ts'
import { Checkbox } from '../choices/checkbox.tsx'
import type { CheckboxProps } from '../choices/checkbox.tsx'
import { DropdownField } from './dropdown-field.tsx'
import type { DropdownFieldProps } from './dropdown-field.tsx'
import { ErrorMessage } from '../fields/field.tsx'
import { FormLabel } from '../fields/form-label.tsx'
import styles from '../fields/input.module.css'
import { useMenu } from './use-menu.ts'

interface DropdownProps extends DropdownFieldProps {
  required?: boolean
  dropdownContent?: ReactNode
  /** Has no effect any more: the menu is always above the page, and flips at the edge of the window. */
  isAutoPosition?: boolean
  /** Closes the menu when the mouse wheel turns outside it. */
  isPortal?: boolean
  /** In pixels. By default, the menu is as wide as its content, but at least as wide as its button. */
  dropdownContentWidth?: 'auto' | 'full' | number
  clickData?: string
  className?: string
}

/** The owner stores whether the menu is open. */
export function Dropdown(props: DropdownProps) {
  const { label, required, dropdownContent, isOpen = false, toggle, disabled = false, errorMessage } = props
  const { isPortal = false, dropdownContentWidth: width, clickData, className } = props
  const fieldId = useId()
  const field = useRef<HTMLDivElement>(null)
  const isMenuShown = isOpen && !disabled
  const { whole, panel, handleKey } = useMenu({ isOpen: isMenuShown, toggle })
  useWheelElsewhere(isMenuShown && isPortal, panel, () => toggle?.())

  return (
    <div
      ref={whole}
      className={clsx('dropdownWrapper', className)}
      onKeyDown={disabled || props.isLoading ? undefined : handleKey}
      {...{ [CLICK_DATA_ATTRIBUTE]: clickData }}
    >
      <FormLabel fieldId={fieldId} label={label} required={required && Boolean(label)} />
      <DropdownField {...props} ref={field} id={fieldId} isMenuShown={isMenuShown} />
      {isMenuShown && (
        <Floating
          ref={panel}
          anchor={field}
          className="dropdownLayer"
          style={typeof width === 'number' ? { width } : undefined}
        >
          {dropdownContent}
        </Floating>
      )}
      <div className={styles.helperTextContainer} role="alert">
        {errorMessage && <ErrorMessage message={errorMessage} />}
      </div>
    </div>
  )
}

function useWheelElsewhere(isActive: boolean, box: RefObject<HTMLElement | null>, onWheel: () => void) {
  const tell = useEffectEvent((event: WheelEvent) => {
    if (!isClickInside(event, box.current)) onWheel()
  })
  useEffect(() => {
    if (!isActive) return
    const onTurn = (event: WheelEvent) => tell(event)
    window.addEventListener('wheel', onTurn, { passive: true })
    return () => window.removeEventListener('wheel', onTurn)
  }, [isActive])
}

export const DropdownToggle = ({ className, ...attributes }: ComponentProps<'div'>) => (
  <div {...attributes} className={clsx('dropdownToggle', className)} />
)

export const DropdownLabel = ({ label, children }: { label?: ReactNode; children?: ReactNode }) => (
  <>
    <div className="menuHeading">{label}</div>
    {children}
  </>
)

export const DropdownContent = ({ className, ...attributes }: ComponentProps<'div'>) => (
  <div {...attributes} className={clsx('menuPanel isList dropdownContent', className)} />
)

interface DropdownItemProps extends ComponentProps<'button'> {
  isSelected?: boolean
  isDisabled?: boolean
  /** Whether a selected entry has a check mark. */
  isCheckedVisible?: boolean
  /** Both are for the row (each kit has its own name for it), while `className` is for the text. */
  containerClassName?: string
  classNameContainer?: string
}

/** All other props are passed to the row. A disabled entry ignores clicks. */
export function DropdownItem(props: DropdownItemProps) {
  const { children, onClick, isSelected, isDisabled, isCheckedVisible = true, ...others } = props
  const { containerClassName, classNameContainer, className, ...attributes } = others
  return (
    <button
      type="button"
      {...attributes}
      aria-pressed={isSelected}
      aria-disabled={isDisabled}
      className={clsx(
        'menuRow',
        isSelected && 'isSelected',
        isDisabled && 'isDisabled',
        containerClassName,
        classNameContainer,
      )}
      onClick={isDisabled ? undefined : onClick}
    >
      <span className={clsx('menuRowText', className)}>{children}</span>
      {isSelected && isCheckedVisible && <CheckIcon size={16} />}
    </button>
  )
}

export const DropdownCheckboxItem = (props: CheckboxProps) => (
  <div className="menuRow dropdownCheckboxItem">
    <Checkbox {...props} />
  </div>
)
