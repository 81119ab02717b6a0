/** Translates the filters and the order of the versions list for the backend. */
import { PlatformFlag } from '../../../shared/api/builds/flags.ts'
import type { VersionFilter } from '../../../shared/api/versions/operations.ts'
import { literal, oneOf, record, union } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import { DateFilterHelper } from '../../foundation/dates/dates.ts'
import type { SavedDateFilter } from '../../foundation/dates/dates.ts'

const direction = oneOf('asc', 'desc')

export const SortTypeVersionStringCodec = record({ t: literal('versionString'), sort: direction })
export const SortTypeCreatedAtCodec = record({ t: literal('createdAt'), sort: direction })
/** The format in which the page stores the order. */
export const SortTypeCodec = union(SortTypeVersionStringCodec, SortTypeCreatedAtCodec)
export type SortType = TypeOf<typeof SortTypeCodec>

/** The default is newest first. */
const toSortString = (sort: SortType | null): string =>
  sort ? `${sort.t === 'versionString' ? 'version_string' : 'created_at'}:${sort.sort}` : 'created_at:desc'

export const SortHelper = { toSortString }

type Ids = ReadonlySet<string | number>

export interface VersionListFilters {
  hasTestOnly: boolean
  platformIds: Ids
  branchIds: Ids
  includeVersionsWithoutBuild: boolean
  date: SavedDateFilter | null
}

interface PlatformChoice {
  platformIds: Ids
  /** All platforms of the game. */
  additionalDataPlatformIds: Ids
  includeVersionsWithoutBuild: boolean
}

export const AdditionalDataHelper = {
  /** The backend only leaves out versions without builds if it gets platforms, so the default is all of them. */
  makePlatformIds: ({
    platformIds,
    additionalDataPlatformIds,
    includeVersionsWithoutBuild,
  }: PlatformChoice): Ids =>
    includeVersionsWithoutBuild || platformIds.size > 0 ? platformIds : additionalDataPlatformIds,
  makePlatformFlagFromHasBuildHasBinary: (includeVersionsWithoutBuild: boolean): number =>
    includeVersionsWithoutBuild ? 0 : PlatformFlag.hasBuild,
}

export interface VersionListChoice {
  search: string
  filters: VersionListFilters
  sort: SortType | null
  additionalData: { completePlatformIds: Ids }
}

export function toVersionFilter({ search, filters, sort, additionalData }: VersionListChoice): VersionFilter {
  const { includeVersionsWithoutBuild, date } = filters
  const time = date && DateFilterHelper.toStartAndEndTime(date)
  return {
    search,
    ...(filters.hasTestOnly && { test: true }),
    platformIds: AdditionalDataHelper.makePlatformIds({
      platformIds: filters.platformIds,
      additionalDataPlatformIds: additionalData.completePlatformIds,
      includeVersionsWithoutBuild,
    }),
    branchIds: filters.branchIds,
    platformFlag: AdditionalDataHelper.makePlatformFlagFromHasBuildHasBinary(includeVersionsWithoutBuild),
    ...(time && { startTime: time.startTime.toISOString(), endTime: time.endTime.toISOString() }),
    sortBy: SortHelper.toSortString(sort),
  }
}
