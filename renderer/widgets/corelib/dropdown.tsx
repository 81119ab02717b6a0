import './dropdown.css'
import clsx from 'clsx'
import { useId, useRef } from 'react'
import type { ComponentProps, ReactNode } from 'react'

import { CLICK_DATA_ATTRIBUTE } from '../../foundation/vocabulary/click-data.ts'
import { CheckIcon } from '../../icons/app/app-icons.ts'
import { Checkbox } from './checkbox.tsx'
import type { CheckboxProps } from './checkbox.tsx'
import { DropdownField } from './dropdown-field.tsx'
import type { DropdownProps as SharedDropdownProps } from './dropdown-field.tsx'
import { LayeredMenu, MenuInPlace } from './dropdown-panels.tsx'
import type { DropdownContentWidth } from './dropdown-placement.ts'
import { ErrorMessage } from './field.tsx'
import { FormLabel } from './form-label.tsx'
import styles from './input.module.css'
import { useDropdownMenu } from './use-dropdown-menu.ts'

interface DropdownProps extends SharedDropdownProps {
  /** Opens the menu above the toggle when there is too little room below. */
  isAutoPosition?: boolean
  /** Draws the menu over the whole page, so that nothing cuts it off. */
  isPortal?: boolean
  dropdownContentWidth?: DropdownContentWidth
  dropdownToggleClassName?: string
}

export function Dropdown(props: DropdownProps) {
  const { label, required, dropdownContent, isOpen = false, toggle, disabled = false, errorMessage } = props
  const { isAutoPosition, isPortal = false, dropdownContentWidth = 'auto', clickData, className } = props
  const fieldId = useId()
  const whole = useRef<HTMLDivElement>(null)
  const isMenuShown = isOpen && !disabled
  const { field, menu, handleKey } = useDropdownMenu({ isOpen, toggle, surroundings: whole })

  const menuProps = { menu, whole, field, isMoved: isAutoPosition || isPortal, onKeyDown: handleKey }
  return (
    <div
      ref={whole}
      className={clsx('dropdownWrapper', className)}
      {...{ [CLICK_DATA_ATTRIBUTE]: clickData }}
    >
      <FormLabel fieldId={fieldId} label={label} required={required && Boolean(label)} />
      <DropdownField
        {...props}
        id={fieldId}
        fieldClassName={props.dropdownToggleClassName}
        isMenuShown={isMenuShown}
        onArrowKey={handleKey}
        reference={field}
      />
      <div className={styles.helperTextContainer} role="alert">
        {errorMessage && <ErrorMessage message={errorMessage} />}
      </div>
      {isMenuShown && !isPortal && <MenuInPlace {...menuProps}>{dropdownContent}</MenuInPlace>}
      {isMenuShown && isPortal && (
        <LayeredMenu {...menuProps} width={dropdownContentWidth} onWheel={() => toggle?.()}>
          {dropdownContent}
        </LayeredMenu>
      )}
    </div>
  )
}

export const DropdownToggle = ({ className, ...attributes }: ComponentProps<'div'>) => (
  <div {...attributes} className={clsx('dropdownToggle', className)} />
)

export const DropdownLabel = ({ label, children }: { label?: ReactNode; children?: ReactNode }) => (
  <>
    <div className="dropdownLabel">{label}</div>
    {children}
  </>
)

export const DropdownContent = ({ className, ...attributes }: ComponentProps<'div'>) => (
  <div {...attributes} className={clsx('dropdownContent', className)} />
)

interface DropdownItemProps extends ComponentProps<'button'> {
  isSelected?: boolean
  isDisabled?: boolean
  /** Whether a selected entry has a check mark. */
  isCheckedVisible?: boolean
  /** For the row; `className` is for its text. */
  containerClassName?: string
}

/** What it does not use itself goes to its row. A disabled entry takes no clicks. */
export function DropdownItem(props: DropdownItemProps) {
  const { children, onClick, isSelected, isDisabled, isCheckedVisible = true, ...others } = props
  const { containerClassName, className, ...attributes } = others
  return (
    <button
      type="button"
      {...attributes}
      aria-pressed={isSelected}
      aria-disabled={isDisabled}
      className={clsx(
        'dropdownItem',
        isSelected && 'isSelected',
        isDisabled && 'isDisabled',
        containerClassName,
      )}
      onClick={isDisabled ? undefined : onClick}
    >
      <span className={clsx('dropdownItemText', className)}>{children}</span>
      {isSelected && isCheckedVisible && <CheckIcon size={16} />}
    </button>
  )
}

export const DropdownCheckboxItem = (props: CheckboxProps) => (
  <div className="dropdownItem">
    <Checkbox {...props} />
  </div>
)
