/**
 * The filters, the order and the page of the crash lists are kept in the URL. Links and the Back button therefore show
 * the same rows.
 */
import { Enum } from '../../shared/core/enum.ts'
import type { NameOf } from '../../shared/core/enum.ts'
import { useQueryParams } from '../page-shell/hooks/query-params.ts'
import { getPageFromUrl } from '../widgets/screen/screen.ts'

export const SEARCH_PAGINATION_LIMIT = 20

export const CrashType = Enum('Crash', 'Assert', 'Ensure', 'AbnormalShutdown', 'GPUCrash', 'Stall')
export type CrashType = NameOf<typeof CrashType>

type ListQuery = 'page' | 'sortBy' | 'isLive' | 'platforms' | 'crashType' | 'query' | 'startDate' | 'endDate'

export function useCrashQuery() {
  const { search, getSearchQueryStringValue, setQueryParam, removeQueryParams, updateQueryParam } =
    useQueryParams()
  const read = (name: ListQuery): string => getSearchQueryStringValue(name)

  /** Goes back to page 1 unless `values` contains a page. An empty value is removed from the URL. */
  function change(values: Partial<Record<ListQuery, string>>): void {
    for (const [name, value] of Object.entries({ page: '1', ...values })) {
      if (value) setQueryParam(name, value)
      else removeQueryParams(name)
    }
    updateQueryParam({ replace: true })
  }
  return {
    search,
    page: getPageFromUrl(search),
    read,
    readList: (name: ListQuery): string[] => read(name).split(',').filter(Boolean),
    change,
    changePage: (page: number) => change({ page: String(page) }),
  }
}
