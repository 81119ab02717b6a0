import clsx from 'clsx'
import { useEffect, useEffectEvent, useId, useState } from 'react'
import type { KeyboardEvent, ReactNode } from 'react'

import { CloseIcon } from '../../icons/app/app-icons.ts'
import { t } from '../../texts/texts.ts'
import { useFieldId } from '../corelib/field-id.ts'
import { ErrorMessage } from '../corelib/field.tsx'
import { InputGroup } from './input-group.tsx'
import { InputStyles } from './input.tsx'
import inputStyles from '../corelib/input.module.css'
import { LoadingList, OptionList, optionIdOf } from './search-option-list.tsx'
import type { SearchOption } from './search-option-list.tsx'
import styles from './select.module.css'

interface SelectInputWithSearchProps {
  options: readonly SearchOption[]
  value?: string
  placeholder?: string
  onChange?(text: string): void
  onSelect?(option: { value: string; label: string }): void
  /** The owner filters the options itself. */
  dynamicOptions?: boolean
  /** Keeps the chosen label in the field. */
  showSelectedValue?: boolean
  onClearInput?(): void
  isLoading?: boolean
  hasMoreData?: boolean
  onLoadMore?(): void
  disabled?: boolean
  errorMessage?: ReactNode
  className?: string
}

export function SelectInputWithSearch(props: SelectInputWithSearchProps) {
  const { options, value = '', dynamicOptions, isLoading = false, disabled, errorMessage } = props
  const { placeholder = t('AppComponent.selectInputPlaceholder') } = props
  const [text, setText] = useState(value)
  const [isOpen, setIsOpen] = useState(false)
  const [chosen, setChosen] = useState<SearchOption | null>(null)
  const [marked, setMarked] = useState(-1)
  const fieldId = useFieldId()
  const listId = useId()
  const shown = dynamicOptions ? options : options.filter(({ label }) => holds(label, text))

  const clearWithOwner = useEffectEvent(clear)
  useEffect(() => {
    if (value === '') clearWithOwner()
  }, [value])

  function clear() {
    setText('')
    setChosen(null)
    setIsOpen(false)
    props.onClearInput?.()
  }

  function change(next: string) {
    setText(next)
    setMarked(-1)
    setIsOpen(dynamicOptions === true || next !== '')
    props.onChange?.(next)
  }

  function choose(option: SearchOption) {
    setChosen(option)
    setIsOpen(false)
    props.onSelect?.({ value: option.value, label: option.label })
    setText(props.showSelectedValue ? option.label : '')
  }

  /** The field keeps the focus, so the arrow keys only mark a row. */
  function moveMark(event: KeyboardEvent) {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    const option = shown[marked]
    if (event.key === 'Escape') setIsOpen(false)
    else if (step && shown.length > 0) {
      event.preventDefault()
      setIsOpen(true)
      setMarked((Math.max(marked, step === 1 ? -1 : 0) + step + shown.length) % shown.length)
    } else if (event.key === 'Enter' && isOpen && option) {
      event.preventDefault()
      choose(option)
    }
  }

  return (
    <div className={clsx(styles.selectWrapper, props.className)}>
      <InputGroup
        disabled={disabled}
        isActive={isOpen}
        className={clsx(errorMessage && inputStyles.hasError)}
      >
        <input
          id={fieldId}
          className={InputStyles.input}
          role="combobox"
          aria-expanded={isOpen}
          aria-controls={listId}
          aria-activedescendant={isOpen && marked >= 0 ? optionIdOf(listId, marked) : undefined}
          aria-label={fieldId ? undefined : placeholder}
          spellCheck={false}
          autoComplete="off"
          placeholder={placeholder}
          disabled={disabled}
          value={text}
          onChange={({ target }) => change(target.value)}
          onFocus={() => setIsOpen(options.length > 0)}
          onBlur={() => setIsOpen(false)}
          onKeyDown={moveMark}
        />
        {text !== '' && (
          <button type="button" className={styles.clearButton} title={t('common.clear')} onClick={clear}>
            <CloseIcon size={14} />
          </button>
        )}
      </InputGroup>
      {isOpen && isLoading && shown.length === 0 ? (
        <LoadingList />
      ) : (
        isOpen && (
          <OptionList
            {...props}
            id={listId}
            options={shown}
            text={text}
            chosen={chosen}
            marked={marked}
            onChoose={choose}
          />
        )
      )}
      {errorMessage && (
        <div className={inputStyles.helperTextContainer}>
          <ErrorMessage message={errorMessage} />
        </div>
      )}
    </div>
  )
}

const holds = (label: string, text: string): boolean => label.toLowerCase().includes(text.toLowerCase())
