/** A game's versions, one page at a time, with the statuses of their builds. */
import { useCallback, useRef, useState } from 'react'

import type { GetGameVersionListResponse } from '../../../shared/api/versions/records.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import { fetchState } from '../../foundation/backend/backend.ts'
import type { OfNamespace } from '../../foundation/backend/backend.ts'
import { makeAvailableBuilds, makeChangeListMap } from '../../foundation/platforms/platforms.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'
import { fetchGameVersionsWithRetry } from '../../page-shell/data/calls/versions.ts'
import { toVersionFilter } from './version-filters.ts'
import type { SortType, VersionListChoice, VersionListFilters } from './version-filters.ts'
import { fetchBuildStatuses, findBuilds, NO_BUILDS } from './version-statuses.ts'
import type { BuildStatuses, ListedBuild } from './version-statuses.ts'

const ITEMS_PER_PAGE = 20

interface VersionsPage extends BuildStatuses {
  versions: GetGameVersionListResponse
  changelistMap: ReturnType<typeof makeChangeListMap>
  availableBuildsMap: ReturnType<typeof makeAvailableBuilds<ListedBuild>>
}

interface Question extends VersionListChoice {
  namespace: string
  gameId: string
  page: number
  /** For pages that show no builds. */
  disabledFetchBuildStatus: boolean
}

const countPages = ({ total_data }: GetGameVersionListResponse): number =>
  Math.ceil(total_data / ITEMS_PER_PAGE) || 1

/** The statuses that the lists can show. */
const SHOWN_SMART_STATUSES: ReadonlySet<number> = new Set([1, 2, 3])

/** Returns the last page if the requested one no longer exists, for example after a deletion. */
async function fetchVersionsPage(question: Question & OfNamespace): Promise<Reply<VersionsPage>> {
  const { page, disabledFetchBuildStatus, ...asked } = question
  const { apiAsyncParam, namespace, gameId } = asked
  const game = { apiAsyncParam, namespace, gameId }
  const versions = await fetchGameVersionsWithRetry({
    ...game,
    offset: ITEMS_PER_PAGE * (page - 1),
    limit: ITEMS_PER_PAGE,
    additionalParams: toVersionFilter(asked),
  })
  if (isLeft(versions)) return versions
  const lastPage = countPages(versions.right)
  if (page > lastPage) return fetchVersionsPage({ ...question, page: lastPage })
  const found = findBuilds(versions.right.data)
  const statuses = disabledFetchBuildStatus
    ? right({ ...NO_BUILDS, builds: found })
    : await fetchBuildStatuses(game, found)
  if (isLeft(statuses)) return statuses
  const { builds, buildInfoStatusMap } = statuses.right
  const smartBuildStatusMap = new Map(
    [...statuses.right.smartBuildStatusMap].filter(([, status]) => SHOWN_SMART_STATUSES.has(status)),
  )
  return right({
    versions: versions.right,
    builds,
    buildInfoStatusMap,
    smartBuildStatusMap,
    changelistMap: makeChangeListMap(versions.right.data),
    availableBuildsMap: makeAvailableBuilds(builds, buildInfoStatusMap, smartBuildStatusMap),
  })
}

// `overlaps`: a refresh after a deletion must not reuse a request that is still running.
const useVersionsPage = fetchState(fetchVersionsPage, { overlaps: true, keepsData: true })

interface ListState extends VersionListChoice {
  page: number
  /** Null until the first page has loaded. */
  maxPage: number | null
}

const FIRST: ListState = {
  page: 1,
  maxPage: null,
  search: '',
  filters: {
    hasTestOnly: false,
    platformIds: new Set(),
    branchIds: new Set(),
    includeVersionsWithoutBuild: false,
    date: null,
  },
  sort: null,
  additionalData: { completePlatformIds: new Set() },
}

type Change<Value> = (current: Value) => Value

interface Options {
  namespace: string
  gameId: string
  disabledFetchBuildStatus?: boolean
  /** Returns the choice of the last visit, based on the defaults. Called once. */
  readChoice?(none: VersionListChoice): VersionListChoice
}

/** Makes no request until the page calls a function. If several pages are requested, the last one is shown. */
export function useVersionsListPaginated({
  namespace,
  gameId,
  disabledFetchBuildStatus = false,
  readChoice,
}: Options) {
  const [shown, setShown] = useState<ListState>(() => ({ ...FIRST, ...readChoice?.(FIRST) }))
  const newest = useRef(shown)
  const { data, error, isFetching, fetchData } = useVersionsPage()

  const update = useCallback((change: Partial<ListState>) => {
    newest.current = { ...newest.current, ...change }
    setShown(newest.current)
  }, [])
  const fetchWith = useCallback(
    async (change: Partial<ListState>): Promise<void> => {
      update(change)
      const { maxPage: _known, ...question } = newest.current
      await fetchData(
        { namespace, gameId, disabledFetchBuildStatus, ...question },
        {
          onSuccess({ versions }) {
            const maxPage = countPages(versions)
            update({ maxPage, page: Math.min(question.page, maxPage) })
          },
        },
      )
    },
    [fetchData, update, namespace, gameId, disabledFetchBuildStatus],
  )
  return {
    ...shown,
    itemsPerPage: ITEMS_PER_PAGE,
    data,
    error,
    isFetching,
    fetchCurrentPage: () => fetchWith({}),
    changePageAndFetch: (page: number) =>
      fetchWith({ page: Math.max(1, Math.min(page, newest.current.maxPage ?? page)) }),
    changeSearchFieldAndFetch: (search: string) => fetchWith({ page: 1, search, maxPage: null }),
    changeFilters: (change: Change<VersionListFilters>) =>
      fetchWith({ page: 1, filters: change(newest.current.filters) }),
    changeSort: (change: Change<SortType | null>) => fetchWith({ sort: change(newest.current.sort) }),
    /** Used for the next request. Makes none itself. */
    changeAdditionalData(change: Change<ListState['additionalData']>): void {
      newest.current = { ...newest.current, additionalData: change(newest.current.additionalData) }
    },
  }
}
