import type { ChangeEvent, FocusEventHandler, KeyboardEvent, ReactNode } from 'react'

import { CLICK_DATA_ATTRIBUTE } from '../../../foundation/vocabulary/click-data.ts'
import { SearchIconOutline } from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'
import { IconPosition, Input } from '../fields/form-input.tsx'
import type { SteppedEvent } from '../fields/form-input.tsx'
import { useSearchText } from './search-text.ts'
import { ThreeDotsLoading } from '../waiting/three-dots-loading.tsx'

interface SearchInputProps {
  value?: string
  /** Called with the search text. An empty text ends the search. */
  search?(text: string): void
  onChange?(event: ChangeEvent<HTMLInputElement> | SteppedEvent): void
  label?: ReactNode
  placeholder?: string
  disabled?: boolean
  isLoading?: boolean
  autoFocus?: boolean
  iconPosition?: IconPosition
  clickData?: string
  isStopPropagationClick?: boolean
  onClearSearch?(): void
  onFocus?: FocusEventHandler<HTMLInputElement>
  onBlur?: FocusEventHandler<HTMLInputElement>
  className?: string
}

export function SearchInput(props: SearchInputProps) {
  const { search, label, disabled = false, isLoading, iconPosition = IconPosition.left, clickData } = props
  const { text, setText, changeText } = useSearchText(props)

  function submit(event: KeyboardEvent) {
    event.stopPropagation()
    // Copied texts, ids above all, often end in a space.
    if (event.key === 'Enter' && text !== '') search?.(text.trim())
  }

  function clear() {
    setText('')
    search?.('')
    props.onClearSearch?.()
  }

  return (
    <Input
      label={label}
      aria-label={label ? undefined : (props.placeholder ?? searchWord())}
      placeholder={props.placeholder ?? searchWord()}
      className={props.className}
      icon={isLoading ? <ThreeDotsLoading loadingSize="sm" /> : <SearchIconOutline size={16} />}
      iconPosition={iconPosition}
      value={text}
      disabled={disabled || isLoading}
      autoFocus={props.autoFocus}
      onChange={changeText}
      onKeyUp={submit}
      clearText={clear}
      onFocus={props.onFocus}
      onBlur={props.onBlur}
      isStopPropagationClick={props.isStopPropagationClick}
      {...{ [CLICK_DATA_ATTRIBUTE]: clickData }}
    />
  )
}

export const searchWord = (): string => t('common.search')
