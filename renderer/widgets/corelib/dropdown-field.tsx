import './dropdown.css'
import clsx from 'clsx'
import type { KeyboardEvent, ReactNode, Ref } from 'react'

import { CloseIcon } from '../../icons/app/app-icons.ts'
import { ChevronIcon, Direction } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { labelIdOf } from './field-id.ts'
import { ThreeDotsLoading } from './three-dots-loading.tsx'

/** What the dropdowns of both kits take. Their owner holds the open state. */
export interface DropdownProps {
  label?: ReactNode
  required?: boolean
  /** What the toggle shows. */
  dropdownToggle?: ReactNode
  dropdownContent?: ReactNode
  isOpen?: boolean
  /** Sets the open state to the opposite of what was last drawn. */
  toggle?(): void
  disabled?: boolean
  isLoading?: boolean
  showDropdownIndicator?: boolean
  errorMessage?: ReactNode
  withBorder?: boolean
  /** The toggle lists several values. */
  multipleValue?: boolean
  clearSelectedValue?(): void
  clickData?: string
  className?: string
}

interface DropdownFieldProps extends DropdownProps {
  id: string
  fieldClassName?: string
  isMenuShown: boolean
  onArrowKey(event: KeyboardEvent): void
  reference: Ref<HTMLDivElement>
}

/** The toggle of a dropdown. */
export function DropdownField(props: DropdownFieldProps) {
  const { id, fieldClassName, isMenuShown, onArrowKey, reference, dropdownToggle, clearSelectedValue } = props
  const { toggle, disabled, isLoading, errorMessage, withBorder, multipleValue } = props
  const { showDropdownIndicator = true } = props
  const isOff = disabled || isLoading

  function handleKey(event: KeyboardEvent) {
    if (event.target !== event.currentTarget) return
    if (event.key === 'Enter' || event.key === ' ') {
      event.preventDefault()
      if (!isOff) toggle?.()
    } else if (isMenuShown) {
      onArrowKey(event)
    }
  }

  return (
    <div
      ref={reference}
      id={id}
      role="button"
      tabIndex={disabled ? -1 : 0}
      aria-labelledby={props.label ? `${labelIdOf(id)} ${id}` : undefined}
      aria-haspopup
      aria-expanded={isMenuShown}
      aria-disabled={isOff}
      className={clsx(
        'dropdownField',
        isMenuShown && 'isOpen',
        isOff && 'isDisabled',
        errorMessage && 'hasError',
        withBorder && 'withBorder',
        multipleValue && 'isMultiple',
        fieldClassName,
      )}
      onClick={isOff ? undefined : () => toggle?.()}
      onKeyDown={handleKey}
    >
      <div className="dropdownChosen">{dropdownToggle}</div>
      {clearSelectedValue && !isOff && (
        <button
          type="button"
          className="dropdownClear"
          title={t('common.clear')}
          onClick={() => clearSelectedValue()}
        >
          <CloseIcon size={14} />
        </button>
      )}
      {isLoading && <ThreeDotsLoading loadingSize="sm" />}
      {!isLoading && showDropdownIndicator && (
        <span className="dropdownMark">
          <ChevronIcon
            size={14}
            useDefaultColor={false}
            iconDirection={isMenuShown ? Direction.up : Direction.down}
          />
        </span>
      )}
    </div>
  )
}
