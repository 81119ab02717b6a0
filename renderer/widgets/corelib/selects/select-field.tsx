import clsx from 'clsx'
import type { KeyboardEvent, MouseEvent, RefCallback } from 'react'

import { CloseIcon } from '../../../icons/app/app-icons.ts'
import { ChevronIcon, Direction } from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'
import { findNextWith, isTypedCharacter } from '../menus/menu-keys.ts'
import type { SelectOption } from './select-options.ts'
import type { SelectChipProps, SelectControlProps } from './select-props.ts'
import { textOf } from '../texts/text-of.ts'
import { ThreeDotsLoading } from '../waiting/three-dots-loading.tsx'
import type { Select } from './use-select.ts'

interface SelectFieldProps<Option extends SelectOption> {
  props: SelectControlProps<Option>
  select: Select<Option>
  boxRef: RefCallback<HTMLDivElement>
  isOpen: boolean
  isOff: boolean
}

/** The chosen options, the typed text, and the icons at the end. A click anywhere opens or closes the menu. */
export function SelectField<Option extends SelectOption>(field: SelectFieldProps<Option>) {
  const { props, select, boxRef, isOpen, isOff } = field
  const { isMultiSelect = false, isSearchable = true } = props
  const { picker, chosen, text } = select
  const isBare = props.creatableSelect && props.isCreatableOptionsDisabled
  const isClearable = !isBare && (props.isClearable ?? isMultiSelect)

  function press(event: MouseEvent<HTMLElement>) {
    if (isOff || event.button !== 0) return
    if (event.target instanceof HTMLInputElement && isSearchable) return picker.open()
    event.preventDefault()
    event.currentTarget.querySelector('input')?.focus()
    if (isOpen) picker.close()
    else picker.open()
  }

  return (
    <div ref={boxRef} className={clsx('select__control', isOff && 'isDisabled')} onMouseDown={press}>
      <div className={clsx('select__value-container', isMultiSelect && 'isMultiple')}>
        <Chosen {...field} />
        <input
          {...picker.getInputProps({
            id: props.inputId,
            disabled: isOff,
            readOnly: !isSearchable,
            onChange: ({ target }) => select.changeText(target.value, 'input-change'),
            onKeyDown: (event) => handleKey(event, field, isClearable),
            onFocus: props.onFocus,
            onBlur(event) {
              select.changeText('', 'input-blur')
              props.onBlur?.(event)
            },
          })}
          className="select__input"
          autoFocus={props.autoFocus}
          spellCheck={false}
          placeholder={chosen.length === 0 ? props.placeholder : undefined}
          aria-label={props['aria-label']}
        />
      </div>
      {props.isLoading && <ThreeDotsLoading loadingSize="sm" />}
      {isClearable && !isOff && (chosen.length > 0 || text !== '') && (
        <RemoveMark title={t('common.clear')} onPress={select.clear} />
      )}
      {!isBare && (
        <span className="select__indicator">
          <ChevronIcon
            size={14}
            useDefaultColor={false}
            iconDirection={isOpen ? Direction.up : Direction.down}
          />
        </span>
      )}
    </div>
  )
}

/** Handles all keys except those that move through the menu. */
function handleKey<Option extends SelectOption>(
  event: KeyboardEvent<HTMLInputElement>,
  { props, select, isOpen }: SelectFieldProps<Option>,
  isClearable: boolean,
) {
  const { picker, rows, chosen, text } = select
  props.onKeyDown?.(event)
  // With a text that was typed but not yet chosen, Enter must not submit the dialog around the field.
  if (event.key === 'Enter' && text !== '' && !(isOpen && picker.marked)) event.preventDefault()
  if (event.defaultPrevented || text !== '') return

  const last = chosen.at(-1)
  if (event.key === 'Backspace' && last && isClearable) select.remove(last)
  else if (event.key === ' ' && !isOpen) picker.open()
  else if (props.isSearchable === false && isTypedCharacter(event)) {
    const texts = rows.map(({ label }) => textOf(label))
    picker.open()
    picker.mark(findNextWith(event.key, texts, picker.marked ? rows.indexOf(picker.marked) : -1))
  } else return
  event.preventDefault()
}

function Chosen<Option extends SelectOption>({ props, select, isOff }: SelectFieldProps<Option>) {
  const { chosen, text } = select
  const labelOf = (option: Option) => props.formatOptionLabel?.(option, { context: 'value' }) ?? option.label
  if (props.isMultiSelect) {
    const Chip = props.components?.MultiValue ?? SelectChip
    return chosen.map((option) => (
      <Chip key={String(option.value)} data={option} onRemove={() => !isOff && select.remove(option)}>
        {labelOf(option)}
      </Chip>
    ))
  }
  const [option] = chosen
  if (!option || text !== '') return null
  return <span className="select__single-value">{labelOf(option)}</span>
}

const SelectChip = ({ onRemove, children }: Omit<SelectChipProps<unknown>, 'data'>) => (
  <span className="select__multi-value">
    <span className="select__multi-value__label">{children}</span>
    <RemoveMark title="Remove" onPress={onRemove} />
  </span>
)

/** Only for the pointer. With the keyboard, Backspace in the field does the same. */
const RemoveMark = ({ title, onPress }: { title: string; onPress(): void }) => (
  <button
    type="button"
    tabIndex={-1}
    title={title}
    className="select__indicator"
    // Otherwise the click would open the menu and take the focus from the field.
    onMouseDown={(event) => {
      event.preventDefault()
      event.stopPropagation()
    }}
    onClick={() => onPress()}
  >
    <CloseIcon size={14} />
  </button>
)
