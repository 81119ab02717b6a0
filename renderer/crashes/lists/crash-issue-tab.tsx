import { Navigate, useLocation, useNavigate } from 'react-router'
import { generatePath } from 'react-router'

import { useAsking } from '../../foundation/backend/backend.ts'
import { useMember } from '../../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { crashPath } from '../../foundation/vocabulary/hub-routes.ts'
import { RefreshIcon } from '../../icons/app/app-icons.ts'
import { useGameIssueList } from '../../page-shell/data/replies/crashes.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  FilterBar,
  PageFoot,
  Pagination,
  ReportDateFilter,
  reportDateFilterHelper,
  SearchInput,
} from '../../widgets/screen/screen.ts'
import { SEARCH_PAGINATION_LIMIT, useCrashQuery } from '../crash-query.ts'
import { CrashTypeFilterDropdown, CrashVisibilityFilterDropdown, PlatformFilterDropdown } from './filters.tsx'
import { CrashIssueTable } from './issue-table.tsx'
import { toIssueQuestion } from './questions.ts'
import { defaultQuery } from './remembered-query.ts'

/** The tab with a game's issues. */
export function CrashIssueTab({ gameId }: { gameId: string }) {
  const { search } = useLocation()
  const query = new URLSearchParams(search)
  if (query.get('sortBy')) return <CrashIssuePageComponentWithFilter gameId={gameId} />
  for (const [name, value] of Object.entries(defaultQuery)) query.set(name, value)
  return <Navigate to={{ search: query.toString() }} replace />
}

function useIssues(gameId: string) {
  const { namespace } = useMember()
  const { search } = useCrashQuery()
  const { fetchData, ...issues } = useGameIssueList()

  /** The date range ends now, so compute it for each request. */
  const ask = (options: Parameters<typeof fetchData>[1] & { forceFetch?: boolean } = {}) => {
    const { forceFetch, ...asking } = options
    const question = toIssueQuestion(search, reportDateFilterHelper.getDateRange())
    void fetchData({ namespace, gameId, ...question, ...(forceFetch && { forceFetch }) }, asking)
  }
  useAsking(search, ask)
  return { ...issues, ask, askAgain: () => ask({ forceFetch: true, anew: true, keepsData: true }) }
}

function CrashIssuePageComponentWithFilter({ gameId }: { gameId: string }) {
  const { page, read, change, changePage, search } = useCrashQuery()
  const navigate = useNavigate()
  const { data, error, isFetching, ask, askAgain } = useIssues(gameId)

  /** Issues can't be searched. A search opens the other tab. */
  function find(text: string) {
    if (!text) return change({ query: '', page: String(page) })
    const query = new URLSearchParams(search)
    query.set('page', '1')
    query.set('query', text)
    void navigate({ pathname: generatePath(crashPath.events, { gameId }), search: query.toString() })
  }
  return (
    <>
      <FilterBar
        right={
          <>
            <SearchInput
              value={read('query')}
              placeholder={t('crashIssuePage.search.placeholder')}
              clickData={CLICK_DATA_EVENTS.GAME_CRASHES_SEARCH_VERSION_OR_CRASH_BOX}
              search={find}
            />
            <Button
              buttonVariant="secondary"
              icon={<RefreshIcon size={16} />}
              title="Refresh"
              tooltip="Refresh"
              disabled={isFetching}
              onClick={askAgain}
            />
          </>
        }
      >
        <ReportDateFilter onChange={() => (page === 1 ? ask() : changePage(1))} />
        <CrashTypeFilterDropdown />
        <CrashVisibilityFilterDropdown />
        <PlatformFilterDropdown />
      </FilterBar>
      <CrashIssueTable
        gameId={gameId}
        issues={data?.data ?? []}
        error={error}
        isFetching={isFetching}
        onRefresh={askAgain}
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
