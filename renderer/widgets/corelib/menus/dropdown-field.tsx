/*
 * Draws the button of a dropdown as a div with the button role, since HTML allows no button inside
 * a button and the clear button is nested here. A click, Enter or Space calls toggle. The open
 * state stays with the owner and comes back as isMenuShown, which turns the chevron and sets the
 * classes.
 */
import './dropdown.css'
import clsx from 'clsx'
import type { KeyboardEvent, ReactNode, Ref } from 'react'

import { CloseIcon } from '../../../icons/app/app-icons.ts'
import { ChevronIcon, Direction } from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'
import { labelIdOf } from '../fields/field-id.ts'
import { ThreeDotsLoading } from '../waiting/three-dots-loading.tsx'

export interface DropdownFieldProps {
  label?: ReactNode
  /** The content of the button that opens the dropdown. */
  dropdownToggle?: ReactNode
  isOpen?: boolean
  /** Opens a closed dropdown, and closes an open one. */
  toggle?(): void
  disabled?: boolean
  isLoading?: boolean
  /**
   * Shown unless this is false, but the loading dots take its place while isLoading is set.
   */
  showDropdownIndicator?: boolean
  errorMessage?: ReactNode
  withBorder?: boolean
  /** Set it when the button shows several values. */
  multipleValue?: boolean
  clearSelectedValue?(): void
  dropdownToggleClassName?: string
}

interface OwnProps {
  id: string
  /**
   * Decides the look instead of isOpen, because a disabled dropdown shows no menu even if its
   * owner has it open.
   */
  isMenuShown: boolean
  ref: Ref<HTMLDivElement>
}

/** The button that opens a dropdown. */
export function DropdownField(props: DropdownFieldProps & OwnProps) {
  const { id, ref, isMenuShown, dropdownToggle, clearSelectedValue } = props
  const { toggle, disabled, isLoading, errorMessage, withBorder, multipleValue } = props
  const { showDropdownIndicator = true } = props
  // Loading blocks clicks and keys just as disabling does, but keeps the field in the Tab order,
  // since tabIndex depends on disabled alone.
  const isOff = disabled || isLoading

  function pressByKey(event: KeyboardEvent) {
    // Keys pressed on the nested clear button bubble up to here. Without the target check, Enter
    // on it would toggle the menu and lose its own click.
    if (event.target !== event.currentTarget || !['Enter', ' '].includes(event.key)) return
    // Keeps Space from scrolling the page, even while the field is off. It also makes the
    // handleKey of useMenu, further up, skip the key.
    event.preventDefault()
    if (!isOff) toggle?.()
  }

  return (
    <div
      ref={ref}
      id={id}
      role="button"
      tabIndex={disabled ? -1 : 0}
      aria-labelledby={props.label ? `${labelIdOf(id)} ${id}` : undefined}
      aria-expanded={isMenuShown}
      aria-disabled={isOff}
      className={clsx(
        'dropdownField',
        isMenuShown && 'isOpen',
        isOff && 'isDisabled',
        errorMessage && 'hasError',
        withBorder && 'withBorder',
        multipleValue && 'isMultiple',
        props.dropdownToggleClassName,
      )}
      onClick={isOff ? undefined : () => toggle?.()}
      onKeyDown={pressByKey}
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
