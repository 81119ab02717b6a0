import { useState } from 'react'

import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import type { SortType } from '../../installation-orchestration/records/records.ts'
import { t } from '../../texts/texts.ts'
import { Dropdown, DropdownContent, DropdownItem } from '../../widgets/app/dropdown.tsx'
import { NEWEST_FIRST } from './list-memory.ts'

const newest = {
  label: t('VersionsPage.header.sort.newest'),
  sort: NEWEST_FIRST,
}
const byName = {
  label: t('VersionsPage.header.sort.name'),
  sort: { t: 'versionString', sort: 'asc' } satisfies SortType,
}

interface VersionsSortDropdownProps {
  value: SortType
  onChange(sort: SortType): void
}

export function VersionsSortDropdown({ value, onChange }: VersionsSortDropdownProps) {
  const [isOpen, setIsOpen] = useState(false)
  // Older hubs have left other orders behind, which have no entry here.
  const current = value.t === byName.sort.t && value.sort === byName.sort.sort ? byName : newest
  const name = t('AppComponent.discovery.filter.sort')
  return (
    <Dropdown
      withBorder
      isOpen={isOpen}
      toggle={() => setIsOpen(!isOpen)}
      clickData={CLICK_DATA_EVENTS.VERSIONS_SORT_BY}
      dropdownToggle={`${name}: ${current.label}`}
      dropdownContent={
        <DropdownContent>
          {[newest, byName].map((choice) => (
            <DropdownItem
              key={choice.label}
              isSelected={choice === current}
              onClick={() => {
                setIsOpen(false)
                onChange(choice.sort)
              }}
            >
              {choice.label}
            </DropdownItem>
          ))}
        </DropdownContent>
      }
    />
  )
}
