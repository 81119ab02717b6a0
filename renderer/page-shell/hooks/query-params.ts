import { useLocation, useNavigate } from 'react-router'
import type { Location, NavigateOptions } from 'react-router'

/**
 * One copy of the query for each location. Two components may change the query before the page renders again, and both
 * changes must be kept.
 */
const copies = new WeakMap<Location, URLSearchParams>()

function copyOf(place: Location): URLSearchParams {
  const copy = copies.get(place) ?? new URLSearchParams(place.search)
  copies.set(place, copy)
  return copy
}

/** Gives access to a copy of the address's query. `updateQueryParam` then opens the address with the changed copy. */
export function useQueryParams() {
  const place = useLocation()
  const navigate = useNavigate()
  const searchParams = copyOf(place)
  return {
    search: place.search,
    searchParams,
    setQueryParam: (key: string, value: string) => searchParams.set(key, value),
    removeQueryParams: (key: string) => searchParams.delete(key),
    /**
     * Opens the changed address. With `{ replace: true }` it replaces the current one, so that "Back" leaves the page.
     */
    updateQueryParam: (options?: NavigateOptions) =>
      void navigate({ search: searchParams.toString() }, options),
    /** Returns an empty string when the value is missing. */
    getSearchQueryStringValue: (key: string) => searchParams.get(key) ?? '',
  }
}
