/*
 * Lets the member search a list of options held by the parent and choose one. Typing only records
 * the text; after a pause an effect passes it to search, which opens the list and sends the query
 * up, while submit does so at once. The results come back as options, and reaching the end of the
 * list asks for the next page of the same query. A choice closes the list and is reported to the
 * parent, as is an empty submitted text, with null.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'

import { systemClock } from '../../../../shared/core/clock.ts'
import { DEFAULT_DEBOUNCE_DELAY } from '../../../foundation/helpers/helpers.ts'
import { Floating } from '../../../foundation/overlay/overlay.ts'
import { t } from '../../../texts/texts.ts'
import { DropdownItem } from './dropdown.tsx'
import { MenuList } from './menu-list.tsx'
import { SearchInput } from '../search/search-input.tsx'
import { useMenu } from './use-menu.ts'

/**
 * Applies to typing only: "ab" waits for a third character, but a submitted "ab" is searched at
 * once.
 */
const SHORTEST_SEARCH = 3

interface SearchableDropdownProps<Option extends { label: string }> {
  options: readonly Option[]
  /** The initial choice. */
  selectedValue?: Option | null
  onSelectValue(option: Option | null): void
  onSearch(text: string): void
  /** Loads the next page of the search. */
  onFetchItemList(text: string): void
  hasNextPage?: boolean
  isLoading?: boolean
  disabled?: boolean
  isSearchInputLoading?: boolean
}

/** A search field with a list of its results, which loads page by page. */
export function SearchableDropdown<Option extends { label: string }>(props: SearchableDropdownProps<Option>) {
  const { options, onSelectValue, onSearch, hasNextPage, isLoading, disabled, isSearchInputLoading } = props
  const [isOpen, setIsOpen] = useState(false)
  const [text, setText] = useState(props.selectedValue?.label ?? '')
  // The query that further pages are fetched with. The text in the field can't serve for this,
  // because it may have changed since the search.
  const [searched, setSearched] = useState('')
  /**
   * The text that is searched when the member pauses. Null after a choice or an immediate search, because its search
   * would open the list again.
   */
  const [typed, setTyped] = useState<{ text: string } | null>(null)
  const field = useRef<HTMLDivElement>(null)
  const { whole, panel, handleKey } = useMenu({
    isOpen,
    // Without options the arrow key opens nothing. A search opens the list regardless, so that it
    // can show the dots or the note.
    toggle: () => setIsOpen(!isOpen && options.length > 0),
  })

  function search(query: string) {
    setSearched(query)
    setIsOpen(true)
    onSearch(query)
  }

  function submit(query: string) {
    setText(query)
    setTyped(null)
    if (query !== '') return search(query)
    setIsOpen(false)
    onSelectValue(null)
  }

  function change(next: string) {
    setText(next)
    // A new object for each change, so the effect starts its wait again even if the text equals
    // the previous one.
    setTyped({ text: next })
  }

  function choose(option: Option) {
    setText(option.label)
    setTyped(null)
    setIsOpen(false)
    onSelectValue(option)
  }

  // As an effect event it sees the props of the latest render when the wait ends, although the
  // effect depends on typed alone.
  const searchTyped = useEffectEvent((query: string) => {
    // Deleting the text closes the list but keeps the choice, which only submitting the empty text
    // resets. One or two characters leave the list as it is.
    if (query === '') setIsOpen(false)
    else if (query.length >= SHORTEST_SEARCH) search(query)
  })
  useEffect(() => {
    if (!typed) return
    return systemClock.after(DEFAULT_DEBOUNCE_DELAY, () => searchTyped(typed.text))
  }, [typed])

  // While loading, an empty list doesn't yet mean that nothing was found, so the note has to wait.
  const isEmpty = !isLoading && options.length === 0
  return (
    <div ref={whole} onKeyDown={handleKey}>
      <div ref={field}>
        <SearchInput
          iconPosition="right"
          value={text}
          isLoading={isSearchInputLoading}
          disabled={disabled}
          search={submit}
          onChange={({ target }) => change(target.value)}
        />
      </div>
      {isOpen && (
        <Floating ref={panel} anchor={field} className="searchableList isAsWide">
          <MenuList
            note={isEmpty && t('searchableDropdown.dataNotFound')}
            isWaiting={hasNextPage || isLoading}
            onReachEnd={hasNextPage || isLoading ? () => props.onFetchItemList(searched) : undefined}
          >
            {options.map((option, index) => (
              <DropdownItem key={index} onClick={() => choose(option)}>
                {option.label}
              </DropdownItem>
            ))}
          </MenuList>
        </Floating>
      )}
    </div>
  )
}
