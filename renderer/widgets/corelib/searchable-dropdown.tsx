import './searchable-dropdown.css'
import { useEffect, useEffectEvent, useRef, useState } from 'react'

import { DEFAULT_DEBOUNCE_DELAY } from '../../foundation/helpers/helpers.ts'
import { isClickInside, useWindowClick } from '../../foundation/overlay/overlay.ts'
import { isLoadingItemInView } from '../../foundation/page-utilities/page-utilities.tsx'
import { t } from '../../texts/texts.ts'
import { DropdownContent, DropdownItem } from './dropdown.tsx'
import { moveFocusInMenu } from './menu-keys.ts'
import { SearchInput } from './search-input.tsx'
import { ThreeDotsLoading } from './three-dots-loading.tsx'

const SHORTEST_SEARCH = 3

interface SearchableDropdownProps<Option extends { label: string }> {
  options: readonly Option[]
  /** The choice at the start. */
  selectedValue?: Option | null
  onSelectValue(option: Option | null): void
  onSearch(text: string): void
  /** Asks for the next page of the search. */
  onFetchItemList(text: string): void
  hasNextPage?: boolean
  isLoading?: boolean
  disabled?: boolean
  isSearchInputLoading?: boolean
}

/** A search box over the list of what it finds, page by page. */
export function SearchableDropdown<Option extends { label: string }>(props: SearchableDropdownProps<Option>) {
  const { options, onSelectValue, onSearch, hasNextPage, isLoading, disabled, isSearchInputLoading } = props
  const [isOpen, setIsOpen] = useState(false)
  const [text, setText] = useState(props.selectedValue?.label ?? '')
  const [searched, setSearched] = useState('')
  const [isNothingFound, setIsNothingFound] = useState(false)
  const [typed, setTyped] = useState<{ text: string } | null>(null)
  const whole = useRef<HTMLDivElement>(null)
  const list = useRef<HTMLDivElement>(null)
  const loadingRow = useRef<HTMLDivElement>(null)

  function search(query: string) {
    setIsNothingFound(false)
    setSearched(query)
    setIsOpen(true)
    onSearch(query)
  }

  function submit(query: string) {
    setText(query)
    if (query !== '') return search(query)
    setIsOpen(false)
    setIsNothingFound(true)
    onSelectValue(null)
  }

  function change(next: string) {
    setText(next)
    setTyped({ text: next })
  }

  function choose(option: Option) {
    setText(option.label)
    setIsOpen(false)
    onSelectValue(option)
  }

  function fetchMore() {
    if (isLoadingItemInView(list, loadingRow)) props.onFetchItemList(searched)
  }

  const searchTyped = useEffectEvent((query: string) => {
    if (query === '') setIsOpen(false)
    else if (query.length >= SHORTEST_SEARCH) search(query)
  })
  useEffect(() => {
    if (!typed) return
    const timer = setTimeout(() => searchTyped(typed.text), DEFAULT_DEBOUNCE_DELAY)
    return () => clearTimeout(timer)
  }, [typed])

  useWindowClick(isOpen, (event) => {
    if (!isClickInside(event, whole.current)) setIsOpen(false)
  })

  const isEmpty = !isLoading && (options.length === 0 || isNothingFound)
  return (
    <div
      ref={whole}
      className="searchableDropdown"
      onKeyDown={(event) => moveFocusInMenu(list.current, event)}
    >
      <SearchInput
        iconPosition="right"
        value={text}
        isLoading={isSearchInputLoading}
        disabled={disabled}
        search={submit}
        onChange={({ target }) => change(target.value)}
      />
      {isOpen && (
        <div className="searchableList">
          <DropdownContent ref={list} onScroll={fetchMore}>
            {isEmpty && <div className="searchableNote">{t('searchableDropdown.dataNotFound')}</div>}
            {options.map((option, index) => (
              <DropdownItem key={index} onClick={() => choose(option)}>
                {option.label}
              </DropdownItem>
            ))}
            {(hasNextPage || isLoading) && (
              <div ref={loadingRow} className="searchableNote">
                <ThreeDotsLoading loadingSize="sm" />
              </div>
            )}
          </DropdownContent>
        </div>
      )}
    </div>
  )
}
