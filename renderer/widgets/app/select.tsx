import clsx from 'clsx'
import { useId, useRef } from 'react'
import type { ReactNode } from 'react'

import { isLoadingItemInView } from '../../foundation/page-utilities/page-utilities.tsx'
import { CheckIcon } from '../../icons/app/app-icons.ts'
import { ChevronIcon, Direction } from '../../icons/core/core-icons.ts'
import { FieldIdContext, labelIdOf } from '../corelib/field-id.ts'
import { ThreeDotsLoading } from '../corelib/three-dots-loading.tsx'
import { DropdownMenuWithItemsToggle, DropdownStyles } from './dropdown-menu.tsx'
import { ErrorMessage } from './input.tsx'
import styles from './select.module.css'

export const SelectionStyles = {
  bordered: styles.bordered,
  selectedWhiteBold: styles.whiteBold,
  textWhite: styles.textWhite,
}

interface SelectOption<Value> {
  value: Value
  label?: ReactNode
  /** Draws the label, and knows whether the option is the chosen one. */
  renderLabel?(isSelected: boolean): ReactNode
}

interface SelectProps<Value> {
  options: readonly SelectOption<Value>[]
  value?: Value
  onChange?(value: Value): void
  /** Drawn above the select. */
  label?: ReactNode
  /** Drawn below it. */
  errorSection?: ReactNode
  placeholder?: ReactNode
  disabled?: boolean
  loading?: boolean
  onLoadMore?(): void
  hasNext?: boolean
  className?: string
  selectionClassName?: string
  selectionLabelClassName?: string
  /** For the menu. */
  dropdownClassName?: string
  arrowClassName?: string
}

const labelOf = <Value,>(option: SelectOption<Value>, isSelected: boolean): ReactNode =>
  option.renderLabel ? option.renderLabel(isSelected) : option.label

/** A choice of one, built on the action menu. */
export function Select<Value>(props: SelectProps<Value>) {
  const { options, value, onChange, placeholder, disabled = false, loading = false } = props
  const chosen = options.find((option) => option.value === value)
  const isOff = disabled || loading
  const fieldId = useId()
  return (
    <div className={clsx(styles.selectWrapper, props.className)}>
      <FieldIdContext value={fieldId}>{props.label}</FieldIdContext>
      <DropdownMenuWithItemsToggle
        className={clsx(styles.menu, DropdownStyles.widthStretch, props.dropdownClassName)}
        onClickOutside={({ toggle }) => toggle(false)}
        customToggle={({ open, toggle }) => (
          <button
            id={fieldId}
            type="button"
            aria-labelledby={props.label ? `${labelIdOf(fieldId)} ${fieldId}` : undefined}
            aria-haspopup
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
              {chosen ? labelOf(chosen, false) : placeholder}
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
  const list = useRef<HTMLDivElement>(null)
  const loadingRow = useRef<HTMLDivElement>(null)
  return (
    <div
      ref={list}
      className={styles.optionList}
      onScroll={() => isLoadingItemInView(list, loadingRow) && onLoadMore?.()}
    >
      {options.length === 0 && <div className={styles.loadingList}>No options available</div>}
      {options.map((option) => {
        const isSelected = option.value === value
        return (
          <button
            key={String(option.value)}
            type="button"
            aria-pressed={isSelected}
            className={clsx(styles.optionWrapper, isSelected && styles.isSelected)}
            onClick={() => onChoose(option.value)}
          >
            {labelOf(option, isSelected)}
          </button>
        )
      })}
      {hasNext && (
        <div ref={loadingRow} className={styles.loadingList}>
          <ThreeDotsLoading />
        </div>
      )}
    </div>
  )
}

export const SelectErrorSection = ({ errorMessage }: { errorMessage: ReactNode }) => (
  <div className={styles.errorMessage} role="alert">
    <ErrorMessage message={errorMessage} />
  </div>
)

export const SelectOptionLabelWithCheckIcon = ({
  label,
  selected,
}: {
  label: ReactNode
  selected?: boolean
}) => (
  <>
    {label} {selected && <CheckIcon className={styles.checkIcon} />}
  </>
)
