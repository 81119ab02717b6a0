/*
 * Renders a search field that keeps its own text and reports it twice: at once through onChange,
 * and through onSubmit after a pause in typing. Each edit stores a new typed object, which
 * restarts the timer in the effect. A parent that wants to reset the text has to remount the
 * field, for example with a new key.
 */
import { useEffect, useEffectEvent, useState } from 'react'

import { systemClock } from '../../../../shared/core/clock.ts'
import { DEFAULT_DEBOUNCE_DELAY } from '../../../foundation/helpers/helpers.ts'
import { CLICK_DATA_ATTRIBUTE } from '../../../foundation/vocabulary/click-data.ts'
import { SearchIcon } from '../../../icons/app/app-icons.ts'
import { FormGroup } from './form-group.tsx'
import { InputGroup } from './input-group.tsx'
import { InputStyles } from './input.tsx'
import styles from './search-input.module.css'

interface SearchBarProps {
  /** The initial text. Later changes are ignored. */
  value?: string
  onChange?(text: string): void
  onSubmit?(text: string): void
  onBlur?(): void
  placeholder?: string
  disabled?: boolean
  clickData?: string
  className?: string
}

/** Submits automatically when the member stops typing. */
export function SearchBar(props: SearchBarProps) {
  const { value = '', onChange, onBlur, placeholder, disabled, clickData, className } = props
  const [text, setText] = useState(value)
  // Null until the first edit, so the initial text is not submitted on mount. The wrapper object
  // lets cleared text through: { text: '' } is truthy, while a bare '' would stop at the check in
  // the effect.
  const [typed, setTyped] = useState<{ text: string } | null>(null)
  const [isActive, setIsActive] = useState(false)

  // An effect event sees the props of the latest render. A pending submit therefore uses the
  // current onSubmit and does nothing if the field was disabled meanwhile, yet a change of either
  // prop does not restart the timer.
  const submit = useEffectEvent((last: string) => {
    if (!disabled) props.onSubmit?.(last)
  })
  useEffect(() => {
    if (!typed) return
    // The returned function is the effect's cleanup, so a further edit or an unmount cancels the
    // pending submit. Typing "ca" and then "cat" within the delay submits "cat" once.
    return systemClock.after(DEFAULT_DEBOUNCE_DELAY, () => submit(typed.text))
  }, [typed])

  function change(next: string) {
    onChange?.(next)
    setText(next)
    setTyped({ text: next })
  }

  return (
    <FormGroup className={className} {...{ [CLICK_DATA_ATTRIBUTE]: clickData }}>
      <InputGroup disabled={disabled} isActive={isActive}>
        <SearchIcon size={16} className={styles.searchIcon} />
        <input
          className={InputStyles.input}
          spellCheck={false}
          aria-label={placeholder}
          placeholder={placeholder}
          disabled={disabled}
          value={text}
          onChange={({ target }) => change(target.value)}
          onFocus={() => setIsActive(true)}
          onBlur={() => {
            setIsActive(false)
            onBlur?.()
          }}
        />
      </InputGroup>
    </FormGroup>
  )
}
