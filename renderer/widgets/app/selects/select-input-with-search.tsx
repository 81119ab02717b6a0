import clsx from 'clsx'
import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import type { KeyboardEvent, ReactNode } from 'react'

import { Floating } from '../../../foundation/overlay/overlay.ts'
import { CloseIcon, SearchIcon } from '../../../icons/app/app-icons.ts'
import { t } from '../../../texts/texts.ts'
import { useFieldId } from '../../corelib/fields/field-id.ts'
import { ErrorMessage } from '../../corelib/fields/field.tsx'
import { MenuList } from '../../corelib/menus/menu-list.tsx'
import { findMeant } from '../../corelib/selects/select-options.ts'
import { useOptionPicker } from '../../corelib/selects/use-option-picker.ts'
import { InputGroup } from '../fields/input-group.tsx'
import inputStyles from '../../corelib/fields/input.module.css'
import { InputStyles } from '../fields/input.tsx'
import searchStyles from '../fields/search-input.module.css'
import styles from './select.module.css'

interface SearchOption {
  value: string
  label: string
  /** Rendered instead of the label. */
  renderOption?: ReactNode
}

interface SelectInputWithSearchProps {
  options: readonly SearchOption[]
  value?: string
  placeholder?: string
  onChange?(text: string): void
  onSelect?(option: { value: string; label: string }): void
  /** Set it when the owner filters the options itself. */
  dynamicOptions?: boolean
  /** Keeps the chosen label in the field. */
  showSelectedValue?: boolean
  onClearInput?(): void
  isLoading?: boolean
  hasMoreData?: boolean
  onLoadMore?(): void
  disabled?: boolean
  autoFocus?: boolean
  errorMessage?: ReactNode
  className?: string
}

/** A field that searches a list of options below it while the member types. */
export function SelectInputWithSearch(props: SelectInputWithSearchProps) {
  const {
    options,
    value = '',
    dynamicOptions = false,
    isLoading,
    hasMoreData,
    disabled,
    errorMessage,
  } = props
  const { placeholder = t('AppComponent.selectInputPlaceholder') } = props
  const [text, setText] = useState(value)
  const [chosen, setChosen] = useState<SearchOption | null>(null)
  const field = useRef<HTMLDivElement>(null)
  const fieldId = useFieldId()
  const shown = dynamicOptions ? options : options.filter(({ label }) => holds(label, text))
  const picker = useOptionPicker({
    options: shown,
    text,
    meant: text === '' ? -1 : findMeant(text, shown),
    opensFor: (next) => dynamicOptions || next !== '',
    onPick: choose,
  })

  /** With a text that was typed but not yet chosen, Enter must not submit the dialog around the field. */
  function keepEnter(event: KeyboardEvent) {
    const isTaken = text === '' || text === chosen?.label
    if (event.key === 'Enter' && !isTaken && !(picker.isOpen && picker.marked)) event.preventDefault()
  }

  const clearWithOwner = useEffectEvent(clear)
  // Runs before anything can be typed, or it would clear the first characters in a new field.
  useLayoutEffect(() => {
    if (value === '') clearWithOwner()
  }, [value])

  function clear() {
    setText('')
    setChosen(null)
    picker.close()
    props.onClearInput?.()
  }

  function choose(option: SearchOption) {
    setChosen(option)
    setText(props.showSelectedValue ? option.label : '')
    picker.close()
    props.onSelect?.({ value: option.value, label: option.label })
  }

  const openFilled = () => options.length > 0 && picker.open()
  const hasNothing = shown.length === 0 && text !== '' && !isLoading
  const isWaiting = isLoading || hasMoreData
  return (
    <div className={props.className}>
      <div ref={field}>
        <InputGroup
          disabled={disabled}
          isActive={picker.isOpen}
          className={clsx(errorMessage && inputStyles.hasError)}
        >
          <SearchIcon size={16} className={searchStyles.searchIcon} />
          <input
            {...picker.getInputProps({
              id: fieldId,
              disabled,
              autoFocus: props.autoFocus,
              onChange({ target }) {
                setText(target.value)
                props.onChange?.(target.value)
              },
              onKeyDown: keepEnter,
              onFocus: openFilled,
              onClick: openFilled,
            })}
            className={InputStyles.input}
            aria-label={fieldId ? undefined : placeholder}
            spellCheck={false}
            placeholder={placeholder}
          />
          {text !== '' && !disabled && (
            <button type="button" className={styles.clearButton} title={t('common.clear')} onClick={clear}>
              <CloseIcon size={14} />
            </button>
          )}
        </InputGroup>
      </div>
      {picker.isOpen && (shown.length > 0 || hasNothing || isWaiting) && (
        <Floating anchor={field} className="isAsWide">
          <MenuList
            {...picker.menuProps}
            note={hasNothing && t('AppComponent.noResultsFound')}
            isWaiting={isWaiting}
            onReachEnd={hasMoreData ? props.onLoadMore : undefined}
          >
            {shown.map((option) => (
              <div
                key={option.value}
                {...picker.getOptionProps(option, option.value === chosen?.value, 'onMouseDown')}
                className={clsx(
                  'menuRow',
                  option === picker.marked && 'isMarked',
                  option.value === chosen?.value && 'isSelected',
                )}
              >
                {option.renderOption ?? <span className="menuRowText">{option.label}</span>}
              </div>
            ))}
          </MenuList>
        </Floating>
      )}
      {errorMessage && (
        <div className={inputStyles.helperTextContainer} role="alert">
          <ErrorMessage message={errorMessage} />
        </div>
      )}
    </div>
  )
}

const holds = (label: string, text: string): boolean => label.toLowerCase().includes(text.toLowerCase())
