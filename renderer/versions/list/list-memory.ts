/** How the member has narrowed and ordered the list of versions, as this machine remembers it. */
import { decodeJson } from '../../../shared/core/codec.ts'
import { dayjs } from '../../foundation/dates/dates.ts'
import type { DateFilter } from '../../foundation/dates/dates.ts'
import { SortTypeCodec } from '../../installation-orchestration/records/records.ts'
import type { SortType } from '../../installation-orchestration/records/records.ts'
import { dateFilterHelper } from '../../widgets/app/date-filter.tsx'
import type { PlatformIds } from '../../widgets/screen/screen.ts'

const PLATFORM_FILTER_LOCAL_STORAGE_KEY = 'versionPage.platformFilter'
const SORT_FILTER_LOCAL_STORAGE_KEY = 'versionPage.sortFilter'

const toIds = (stored: string): PlatformIds => new Set(stored.split(',').filter(Boolean).map(Number))

export const platformFilterHelper = {
  setPlatformFilter: (ids: PlatformIds) =>
    localStorage.setItem(PLATFORM_FILTER_LOCAL_STORAGE_KEY, [...ids].join(',')),
  getPlatformFilter: () => toIds(localStorage.getItem(PLATFORM_FILTER_LOCAL_STORAGE_KEY) ?? ''),
}

export const NEWEST_FIRST: SortType = { t: 'createdAt', sort: 'desc' }

export const sortFilterHelper = {
  setSortFilter: (sort: SortType) =>
    localStorage.setItem(SORT_FILTER_LOCAL_STORAGE_KEY, JSON.stringify(sort)),
  getSortFilter: (): SortType =>
    decodeJson(SortTypeCodec, localStorage.getItem(SORT_FILTER_LOCAL_STORAGE_KEY) ?? '') ?? NEWEST_FIRST,
}

/** The date filter keeps its choice itself. */
export function readDates(): DateFilter {
  const { from, to } = dateFilterHelper.getDateRange()
  return { t: 'custom', startDate: dayjs(from).valueOf(), endDate: dayjs(to).valueOf() }
}
