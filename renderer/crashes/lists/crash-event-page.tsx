import { useAsking } from '../../foundation/backend/backend.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useNamespaceEventList } from '../../page-shell/data/replies/events.ts'
import { t } from '../../texts/texts.ts'
import {
  FilterBar,
  PageFoot,
  Pagination,
  ReportDateFilter,
  reportDateFilterHelper,
  SearchInput,
} from '../../widgets/screen/screen.ts'
import { SEARCH_PAGINATION_LIMIT, useCrashQuery } from '../crash-query.ts'
import { CrashEventTable } from './event-table.tsx'
import { PlatformFilterDropdown } from './filters.tsx'
import { toEventQuestion } from './questions.ts'
import { useFetchIssuesBySearchResult } from './use-issues-of-events.ts'

const { getDateRange } = reportDateFilterHelper

/** The tab with a game's single crashes. */
export function CrashEventPage({ gameId }: { gameId: string }) {
  const { namespace } = useMember()
  const { search, page, read, change, changePage } = useCrashQuery()
  const { data, error, isFetching, fetchData } = useNamespaceEventList()
  const issues = useFetchIssuesBySearchResult({ namespace, gameId, searchResultList: data })

  const ask = (asking = {}) =>
    void fetchData({ namespace, gameId, ...toEventQuestion(search, getDateRange()) }, asking)
  useAsking(search, ask)

  function changeDates() {
    const { from, to } = getDateRange()
    change({ startDate: from, endDate: to })
  }
  return (
    <>
      <FilterBar
        right={
          <SearchInput
            value={read('query')}
            placeholder={t('crashIssuePage.search.placeholder')}
            search={(query) => change({ query })}
          />
        }
      >
        <ReportDateFilter onChange={changeDates} />
        <PlatformFilterDropdown disabled={isFetching} />
      </FilterBar>
      <CrashEventTable
        gameId={gameId}
        namespace={namespace}
        events={data?.data ?? []}
        issues={issues}
        error={error}
        isFetching={isFetching}
        onRefresh={() => ask({ anew: true })}
      />
      <PageFoot>
        <Pagination
          currentPage={page}
          changePage={changePage}
          limitPerPage={SEARCH_PAGINATION_LIMIT}
          totalData={data?.total_data ?? 0}
        />
      </PageFoot>
    </>
  )
}
