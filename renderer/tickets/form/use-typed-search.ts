import { DEFAULT_DEBOUNCE_DELAY } from '../../foundation/helpers/helpers.ts'
import { useDebounceState } from '../../foundation/hooks/hooks.ts'

const SHORTEST_SEARCH = 3

/**
 * For a select field that gets its options from a search in the tracker. The search starts when the member stops
 * typing, and the list is only open while there is text in the field.
 */
export function useTypedSearch() {
  const [settled, setText, text] = useDebounceState('', DEFAULT_DEBOUNCE_DELAY)
  const isLongEnough = text.length >= SHORTEST_SEARCH
  return {
    /** Null while the text is too short to search. */
    query: isLongEnough && settled.length >= SHORTEST_SEARCH ? settled : null,
    field: {
      inputValue: text,
      onInputChange: (next: string) => setText(next),
      menuIsOpen: text !== '',
      filterOption: null,
    },
    isSettling: isLongEnough && settled !== text,
  }
}
