import { CLICK_DATA_EVENTS } from '../foundation/vocabulary/click-data.ts'
import { usePlatforms } from '../page-shell/shared-state/platforms.ts'
import { t } from '../texts/texts.ts'
import { ChoiceMenu, FilterBar, PlatformFilter, SearchBar } from '../widgets/screen/screen.ts'
import type { Choice } from '../widgets/screen/screen.ts'
import { sortFilterEnum } from './arrange-builds.ts'
import type { MyBuildsFilters, SortFilter } from './arrange-builds.ts'

interface MyBuildsFilterBarProps {
  filters: MyBuildsFilters
  updateFilters(change: Partial<MyBuildsFilters>): void
}

export function MyBuildsFilterBar({ filters, updateFilters }: MyBuildsFilterBarProps) {
  const { data: platforms } = usePlatforms()
  return (
    <FilterBar right={<SearchBar placeholder="Search" onSubmit={(search) => updateFilters({ search })} />}>
      <PlatformFilter
        platformList={platforms}
        selectedItems={filters.platforms ?? new Set(platforms.map(({ id }) => id))}
        clickData={CLICK_DATA_EVENTS.MY_BUILDS_PLATFORM_FILTER}
        onChange={(chosen) => updateFilters({ platforms: chosen.size === platforms.length ? null : chosen })}
      />
      <MyBuildsSortMenu value={filters.sort} onChange={(sort) => updateFilters({ sort })} />
    </FilterBar>
  )
}

const sorts: readonly Choice<SortFilter>[] = [
  { value: sortFilterEnum.latest, label: t('MyBuildsPage.sort.newest') },
  { value: sortFilterEnum.buildName, label: t('MyBuildsPage.sort.name') },
  { value: sortFilterEnum.largestSize, label: t('MyBuildsPage.sort.largestSize') },
  { value: sortFilterEnum.smallestSize, label: t('MyBuildsPage.sort.smallestSize') },
  { value: sortFilterEnum.inQueue, label: t('MyBuildsPage.sort.queued') },
  { value: sortFilterEnum.downloading, label: t('MyBuildsPage.sort.downloading') },
  { value: sortFilterEnum.readyToPlay, label: t('MyBuildsPage.sort.readyToPlay') },
]

function MyBuildsSortMenu({ value, onChange }: { value: SortFilter; onChange(sort: SortFilter): void }) {
  const label = sorts.find((sort) => sort.value === value)?.label
  return (
    <ChoiceMenu
      name={`${t('AppComponent.discovery.filter.sort')}: ${label}`}
      clickData={CLICK_DATA_EVENTS.MY_BUILDS_SORT_BY}
      options={sorts}
      value={value}
      onChoose={onChange}
    />
  )
}
