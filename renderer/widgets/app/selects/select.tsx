import clsx from 'clsx'
import { useId } from 'react'
import type { ReactNode } from 'react'

import { CheckIcon } from '../../../icons/app/app-icons.ts'
import { ChevronIcon, Direction } from '../../../icons/core/core-icons.ts'
import { FieldIdContext, labelIdOf } from '../../corelib/fields/field-id.ts'
import { MenuList } from '../../corelib/menus/menu-list.tsx'
import { ThreeDotsLoading } from '../../corelib/waiting/three-dots-loading.tsx'
import { DropdownMenuWithItemsToggle, DropdownStyles } from '../menus/dropdown-menu.tsx'
import { ErrorMessage } from '../fields/input.tsx'
import styles from './select.module.css'

export const SelectionStyles = {
  bordered: styles.bordered,
  selectedWhiteBold: styles.whiteBold,
  textWhite: styles.textWhite,
}

interface SelectOption<Value> {
  value: Value
  label?: ReactNode
  /** Renders the label. `isSelected` is true for the chosen option. */
  renderLabel?(isSelected: boolean): ReactNode
}

interface SelectProps<Value> {
  options: readonly SelectOption<Value>[]
  value?: Value
  onChange?(value: Value): void
  /** Shown above the select. */
  label?: ReactNode
  /** The name for screen readers, if there is no label. */
  name?: string
  /** Shown below the select. */
  errorSection?: ReactNode
  placeholder?: ReactNode
  disabled?: boolean
  loading?: boolean
  onLoadMore?(): void
  hasNext?: boolean
  className?: string
  selectionClassName?: string
  selectionLabelClassName?: string
  /** For the menu panel. */
  dropdownClassName?: string
  arrowClassName?: string
}

/** A choice of one option, based on `DropdownMenu`. */
export function Select<Value>(props: SelectProps<Value>) {
  const { options, value, onChange, placeholder, disabled = false, loading = false } = props
  const chosen = options.find((option) => option.value === value)
  const isOff = disabled || loading
  const fieldId = useId()
  return (
    <div className={props.className}>
      <FieldIdContext value={fieldId}>{props.label}</FieldIdContext>
      {props.name && (
        <span hidden id={labelIdOf(fieldId)}>
          {props.name}
        </span>
      )}
      <DropdownMenuWithItemsToggle
        className={clsx(styles.selectMenu, DropdownStyles.widthStretch, props.dropdownClassName)}
        onClickOutside={({ toggle }) => toggle(false)}
        customToggle={({ open, toggle }) => (
          <button
            id={fieldId}
            type="button"
            aria-labelledby={(props.label ?? props.name) ? `${labelIdOf(fieldId)} ${fieldId}` : undefined}
            aria-haspopup="menu"
            aria-expanded={open}
            disabled={disabled}
            className={clsx(
              styles.selection,
              (open || isOff) && styles.textWhite,
              isOff && styles.disabled,
              open && styles.open,
              props.selectionClassName,
            )}
            onClick={() => toggle()}
          >
            <span className={clsx(styles.text, chosen && styles.isSelected, props.selectionLabelClassName)}>
              {chosen ? (chosen.renderLabel?.(false) ?? chosen.label) : placeholder}
            </span>
            {loading ? (
              <ThreeDotsLoading loadingSize="sm" />
            ) : (
              <ChevronIcon
                className={clsx(styles.arrowIcon, props.arrowClassName)}
                size={14}
                useDefaultColor={false}
                iconDirection={open ? Direction.up : Direction.down}
              />
            )}
          </button>
        )}
        items={({ toggle }) => (
          <OptionList
            {...props}
            onChoose={(option) => {
              toggle(false)
              onChange?.(option)
            }}
          />
        )}
      />
      {props.errorSection}
    </div>
  )
}

function OptionList<Value>(props: SelectProps<Value> & { onChoose(value: Value): void }) {
  const { options, value, hasNext, onLoadMore, onChoose } = props
  return (
    <MenuList
      note={options.length === 0 && 'No options available'}
      isWaiting={hasNext}
      onReachEnd={hasNext ? onLoadMore : undefined}
    >
      {options.map((option) => {
        const isSelected = option.value === value
        return (
          <button
            key={String(option.value)}
            type="button"
            role="menuitemradio"
            aria-checked={isSelected}
            className={clsx('menuRow', isSelected && 'isSelected')}
            onClick={() => onChoose(option.value)}
          >
            {option.renderLabel?.(isSelected) ?? (
              <SelectOptionLabelWithCheckIcon label={option.label} selected={isSelected} />
            )}
          </button>
        )
      })}
    </MenuList>
  )
}

export const SelectErrorSection = ({ errorMessage }: { errorMessage: ReactNode }) => (
  <div className={styles.errorMessage} role="alert">
    <ErrorMessage message={errorMessage} />
  </div>
)

interface OptionLabelProps {
  label: ReactNode
  selected?: boolean
}

export const SelectOptionLabelWithCheckIcon = ({ label, selected }: OptionLabelProps) => (
  <>
    <span className="menuRowText">{label}</span>
    {selected && <CheckIcon size={16} />}
  </>
)
