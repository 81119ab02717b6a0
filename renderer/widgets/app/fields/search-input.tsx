/*
 * Renders a search field whose text belongs to the parent and which submits through its form, not
 * after a pause. onSubmit receives no text, since the parent already has it from onChange.
 */
import type { FocusEventHandler, FormEvent } from 'react'

import { SearchIcon } from '../../../icons/app/app-icons.ts'
import { InputGroup } from './input-group.tsx'
import { InputStyles } from './input.tsx'
import styles from './search-input.module.css'

interface SearchInputProps {
  value?: string
  onChange?(text: string): void
  onSubmit?(): void
  placeholder?: string
  disabled?: boolean
  onBlur?: FocusEventHandler<HTMLInputElement>
  className?: string
}

export function SearchInput(props: SearchInputProps) {
  const { value, onChange, onSubmit, placeholder, disabled, onBlur, className } = props

  function submit(event: FormEvent) {
    // Runs before the disabled check, because the browser would otherwise submit the form itself
    // and load a new page.
    event.preventDefault()
    if (!disabled) onSubmit?.()
  }

  // There is no submit button. Browsers still submit a form with a single text input when Enter is
  // pressed in it.
  return (
    <form role="search" onSubmit={submit}>
      <InputGroup disabled={disabled} className={className}>
        <SearchIcon size={16} className={styles.searchIcon} />
        <input
          className={InputStyles.input}
          spellCheck={false}
          aria-label={placeholder}
          placeholder={placeholder}
          disabled={disabled}
          value={value}
          onChange={({ target }) => onChange?.(target.value)}
          onBlur={onBlur}
        />
      </InputGroup>
    </form>
  )
}
