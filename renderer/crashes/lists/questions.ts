/** Converts the filters in the URL into the parameters of the backend's lists. */
import type { CrashEventFilter } from '../../../shared/api/crash-events/operations.ts'
import type { IssueFilter } from '../../../shared/api/crash-issues/operations.ts'
import { getSortByParam } from '../../../shared/text/query.ts'
import { countOffset } from '../../foundation/page-utilities/page-utilities.tsx'
import { getPageFromUrl } from '../../widgets/screen/screen.ts'
import { SEARCH_PAGINATION_LIMIT } from '../crash-query.ts'

interface DateRange {
  from: string
  to: string
}

const pageAt = (search: string, { from, to }: DateRange) => ({
  limit: SEARCH_PAGINATION_LIMIT,
  offset: countOffset(getPageFromUrl(search), SEARCH_PAGINATION_LIMIT),
  startTime: from,
  endTime: to,
})

/** Ignores the search text, which only filters single crashes. */
export function toIssueQuestion(search: string, range: DateRange): IssueFilter {
  const query = new URLSearchParams(search)
  const [platform, status, crashType, isLive] = ['platforms', 'status', 'crashType', 'isLive'].map((name) =>
    query.get(name),
  )
  const sortBy = getSortByParam(true, search)
  return {
    ...pageAt(search, range),
    ...(sortBy && { sortBy }),
    ...(platform && { platform }),
    ...(status && { status: status as NonNullable<IssueFilter['status']> }),
    ...(crashType && { crashType }),
    ...(isLive && { isLive: isLive === 'true' }),
  }
}

/** The platforms and the search text are sent even if they are empty. */
export function toEventQuestion(search: string, range: DateRange): CrashEventFilter {
  const query = new URLSearchParams(search)
  return {
    ...pageAt(search, range),
    platform: query.get('platforms') ?? '',
    search: query.get('query') ?? '',
  }
}
