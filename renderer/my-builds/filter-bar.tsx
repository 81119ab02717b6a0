import { useState } from 'react'

import { CLICK_DATA_EVENTS } from '../foundation/vocabulary/click-data.ts'
import { useChannelManagement } from '../page-shell/shared-state/channel-management.ts'
import { t } from '../texts/texts.ts'
import { Dropdown, DropdownContent, DropdownItem } from '../widgets/app/dropdown.tsx'
import { SearchBar } from '../widgets/app/search-bar.tsx'
import { FilterBar, PlatformFilter } from '../widgets/screen/screen.ts'
import { sortFilterEnum } from './arrange-builds.ts'
import type { MyBuildsFilters, SortFilter } from './arrange-builds.ts'

interface MyBuildsFilterBarProps {
  filters: MyBuildsFilters
  updateFilters(change: Partial<MyBuildsFilters>): void
}

export function MyBuildsFilterBar({ filters, updateFilters }: MyBuildsFilterBarProps) {
  const platforms = useChannelManagement().platforms.data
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

const sorts: readonly [SortFilter, label: string][] = [
  [sortFilterEnum.latest, t('MyBuildsPage.sort.newest')],
  [sortFilterEnum.buildName, t('MyBuildsPage.sort.name')],
  [sortFilterEnum.largestSize, t('MyBuildsPage.sort.largestSize')],
  [sortFilterEnum.smallestSize, t('MyBuildsPage.sort.smallestSize')],
  [sortFilterEnum.inQueue, t('MyBuildsPage.sort.queued')],
  [sortFilterEnum.downloading, t('MyBuildsPage.sort.downloading')],
  [sortFilterEnum.readyToPlay, t('MyBuildsPage.sort.readyToPlay')],
]

function MyBuildsSortMenu({ value, onChange }: { value: SortFilter; onChange(sort: SortFilter): void }) {
  const [isOpen, setIsOpen] = useState(false)
  const name = t('AppComponent.discovery.filter.sort')
  return (
    <Dropdown
      withBorder
      isOpen={isOpen}
      toggle={() => setIsOpen(!isOpen)}
      clickData={CLICK_DATA_EVENTS.MY_BUILDS_SORT_BY}
      dropdownToggle={`${name}: ${new Map(sorts).get(value)}`}
      dropdownContent={
        <DropdownContent>
          {sorts.map(([sort, label]) => (
            <DropdownItem
              key={sort}
              isSelected={sort === value}
              onClick={() => {
                setIsOpen(false)
                onChange(sort)
              }}
            >
              {label}
            </DropdownItem>
          ))}
        </DropdownContent>
      }
    />
  )
}
