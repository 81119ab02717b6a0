import { useLocation, useNavigate } from 'react-router'
import type { Location, NavigateOptions } from 'react-router'

/** A second change may come before the page has drawn the first, and from another part of it. Both must count. */
const copies = new WeakMap<Location, URLSearchParams>()

function copyOf(place: Location): URLSearchParams {
  const copy = copies.get(place) ?? new URLSearchParams(place.search)
  copies.set(place, copy)
  return copy
}

/** A copy of the address's query, which a screen changes and then opens as the next address. */
export function useQueryParams() {
  const place = useLocation()
  const navigate = useNavigate()
  const searchParams = copyOf(place)
  return {
    search: place.search,
    searchParams,
    setQueryParam: (key: string, value: string) => searchParams.set(key, value),
    removeQueryParams: (key: string) => searchParams.delete(key),
    /** Goes on to it, or takes the place of the address with `{ replace: true }`: then "Back" leaves the page. */
    updateQueryParam: (options?: NavigateOptions) =>
      void navigate({ search: searchParams.toString() }, options),
    /** Empty for a value that is not there. */
    getSearchQueryStringValue: (key: string) => searchParams.get(key) ?? '',
  }
}
