import { useLocation, useNavigate } from 'react-router'
import type { NavigateOptions } from 'react-router'

/** A copy of the address's query, which a screen changes and then opens as the next address. */
export function useQueryParams() {
  const { search } = useLocation()
  const navigate = useNavigate()
  const searchParams = new URLSearchParams(search)
  return {
    search,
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
