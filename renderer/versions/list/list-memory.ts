/** The filters and the order of the versions list, as stored on this machine. */
import { dayjs } from '../../foundation/dates/dates.ts'
import type { SavedDateFilter } from '../../foundation/dates/dates.ts'
import { keptHere, keptTextHere } from '../../foundation/hooks/hooks.ts'
import { SortTypeCodec } from '../../installation-orchestration/cache/cache.ts'
import type { SortType } from '../../installation-orchestration/cache/cache.ts'
import { dateFilterHelper } from '../../widgets/screen/screen.ts'
import type { PlatformIds } from '../../widgets/screen/screen.ts'

const keptPlatforms = keptTextHere('versionPage.platformFilter')

const toIds = (stored: string): PlatformIds => new Set(stored.split(',').filter(Boolean).map(Number))

export const platformFilterHelper = {
  setPlatformFilter: (ids: PlatformIds) => keptPlatforms.set([...ids].join(',')),
  getPlatformFilter: () => toIds(keptPlatforms.get()),
}

export const NEWEST_FIRST: SortType = { t: 'createdAt', sort: 'desc' }

const keptSort = keptHere<SortType>('versionPage.sortFilter', SortTypeCodec, NEWEST_FIRST)

export const sortFilterHelper = { setSortFilter: keptSort.set, getSortFilter: keptSort.get }

/** The date filter stores its own choice. */
export function readDates(): SavedDateFilter {
  const { from, to } = dateFilterHelper.getDateRange()
  return { t: 'custom', startDate: dayjs(from).valueOf(), endDate: dayjs(to).valueOf() }
}
