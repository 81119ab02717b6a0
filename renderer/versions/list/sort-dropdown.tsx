import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import type { SortType } from '../../installation-orchestration/cache/cache.ts'
import { t } from '../../texts/texts.ts'
import { ChoiceMenu } from '../../widgets/screen/screen.ts'
import { NEWEST_FIRST } from './list-memory.ts'

const newest = {
  value: 'newest',
  label: t('VersionsPage.header.sort.newest'),
  sort: NEWEST_FIRST,
}
const byName = {
  value: 'name',
  label: t('VersionsPage.header.sort.name'),
  sort: { t: 'versionString', sort: 'asc' } satisfies SortType,
}

interface VersionsSortDropdownProps {
  value: SortType
  onChange(sort: SortType): void
}

export function VersionsSortDropdown({ value, onChange }: VersionsSortDropdownProps) {
  // Older hubs may have stored another order, which this menu does not offer.
  const current = value.t === byName.sort.t && value.sort === byName.sort.sort ? byName : newest
  return (
    <ChoiceMenu
      name={`${t('AppComponent.discovery.filter.sort')}: ${current.label}`}
      clickData={CLICK_DATA_EVENTS.VERSIONS_SORT_BY}
      options={[newest, byName]}
      value={current.value}
      onChoose={(chosen) => onChange((chosen === byName.value ? byName : newest).sort)}
    />
  )
}
