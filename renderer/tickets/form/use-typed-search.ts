import { DEFAULT_DEBOUNCE_DELAY } from '../../foundation/helpers/helpers.ts'
import { useDebounceState } from '../../foundation/hooks/hooks.ts'

const SHORTEST_SEARCH = 3

/**
 * For a select whose options the tracker finds. It is asked once the member has stopped typing, and the list is open
 * only while there is something typed.
 */
export function useTypedSearch() {
  const [settled, setText, text] = useDebounceState('', DEFAULT_DEBOUNCE_DELAY)
  const isLongEnough = text.length >= SHORTEST_SEARCH
  return {
    /** Null while there is nothing to ask. */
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
