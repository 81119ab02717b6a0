import { useState } from 'react'
import type { ChangeEvent } from 'react'

import type { SteppedEvent } from '../fields/form-input.tsx'

interface SearchTextOptions {
  value?: string
  search?(text: string): void
  onChange?(event: ChangeEvent<HTMLInputElement> | SteppedEvent): void
}

/** The text of a search field. It changes with `value`, and clearing it ends the search immediately. */
export function useSearchText({ value = '', search, onChange }: SearchTextOptions) {
  const [text, setText] = useState(value)
  const [followed, setFollowed] = useState(value)
  if (value !== followed) {
    setFollowed(value)
    setText(value)
  }

  function changeText(event: ChangeEvent<HTMLInputElement> | SteppedEvent) {
    setText(event.target.value)
    if (event.target.value === '') search?.('')
    onChange?.(event)
  }

  return { text, setText, changeText }
}
