import { useEffectEvent, useLayoutEffect } from 'react'
import { useParams } from 'react-router'

import type { GameVersion } from '../../../shared/api/versions/records.ts'
import { useOpened } from '../../foundation/hooks/hooks.ts'
import { useMember } from '../../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { useVersionsListPaginated } from '../../installation-orchestration/cache/cache.ts'
import type { SortType } from '../../installation-orchestration/cache/cache.ts'
import { usePlatforms } from '../../page-shell/shared-state/platforms.ts'
import { t } from '../../texts/texts.ts'
import {
  DateFilter,
  FilterBar,
  InfoTooltipIcon,
  PageBody,
  PageTitle,
  PlatformFilter,
  SearchBar,
} from '../../widgets/screen/screen.ts'
import type { PlatformIds } from '../../widgets/screen/screen.ts'
import { VersionsDeleteModal } from './delete-version-dialog.tsx'
import { NEWEST_FIRST, platformFilterHelper, readDates, sortFilterHelper } from './list-memory.ts'
import { Pagination } from './pagination.tsx'
import { VersionsSortDropdown } from './sort-dropdown.tsx'
import { VersionsListTable } from './versions-table.tsx'

export function VersionsListRoute() {
  const { gameId = '' } = useParams()
  return <VersionsListPage key={gameId} gameId={gameId} />
}

function useVersions(gameId: string) {
  const list = useVersionsListPaginated({
    namespace: useMember().namespace,
    gameId,
    disabledFetchBuildStatus: true,
    readChoice: (none) => ({
      ...none,
      filters: { ...none.filters, date: readDates() },
      sort: sortFilterHelper.getSortFilter(),
      additionalData: { completePlatformIds: platformFilterHelper.getPlatformFilter() },
    }),
  })
  const load = useEffectEvent(list.fetchCurrentPage)
  // A layout effect, since the first paint would otherwise show an empty list.
  useLayoutEffect(() => void load(), [])
  return list
}

const isNarrowed = ({ search, additionalData }: ReturnType<typeof useVersions>): boolean =>
  search !== '' || additionalData.completePlatformIds.size > 0

function VersionsListPage({ gameId }: { gameId: string }) {
  const list = useVersions(gameId)
  const { data: platforms } = usePlatforms()
  const { opened: toDelete, open: askToDelete, close } = useOpened<GameVersion>()
  const { data, error, isFetching, page, maxPage } = list
  const platformIds = [...list.additionalData.completePlatformIds]

  function choosePlatforms(completePlatformIds: PlatformIds) {
    platformFilterHelper.setPlatformFilter(completePlatformIds)
    list.changeAdditionalData(() => ({ completePlatformIds }))
    void list.fetchCurrentPage()
  }
  function chooseSort(sort: SortType) {
    sortFilterHelper.setSortFilter(sort)
    void list.changeSort(() => sort)
  }
  const readAgain = () => void list.fetchCurrentPage()
  return (
    <PageBody
      foot={
        <Pagination
          page={page}
          lastPage={maxPage}
          disabled={!data || isFetching}
          onChange={(wanted) => void list.changePageAndFetch(wanted)}
        />
      }
    >
      <PageTitle
        title={
          <>
            {t('AppComponent.versionPage.title')}
            <InfoTooltipIcon
              tooltipId="versions"
              size={16}
              color="text-muted"
              content={t('AppComponent.versionPage.desc')}
            />
          </>
        }
      />
      <FilterBar
        right={
          <SearchBar
            placeholder="Search"
            clickData={CLICK_DATA_EVENTS.VERSIONS_SEARCH_VERSION_NAME_BOX}
            onSubmit={(text) => void list.changeSearchFieldAndFetch(text.trim())}
          />
        }
      >
        <DateFilter
          clickData={CLICK_DATA_EVENTS.VERSIONS_DATE_FILTER}
          onChange={() => void list.changeFilters((filters) => ({ ...filters, date: readDates() }))}
        />
        <PlatformFilter
          clickData={CLICK_DATA_EVENTS.VERSIONS_PLATFORM_FILTER}
          platformList={platforms}
          selectedItems={list.additionalData.completePlatformIds}
          onChange={choosePlatforms}
        />
        <VersionsSortDropdown value={list.sort ?? NEWEST_FIRST} onChange={chooseSort} />
      </FilterBar>
      <VersionsListTable
        versions={data?.versions.data ?? null}
        question={JSON.stringify([page, list.sort, list.search, list.filters.date, platformIds])}
        error={error?.error ?? null}
        isFetching={isFetching}
        isNarrowed={isNarrowed(list)}
        onRefresh={readAgain}
        onDelete={askToDelete}
      />
      {toDelete && <VersionsDeleteModal version={toDelete} onDeleted={readAgain} onClose={close} />}
    </PageBody>
  )
}
