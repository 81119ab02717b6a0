import { useState } from 'react'
import type { ReactNode } from 'react'

import type { Bottleneck } from '../../../shared/api/hitches/records.ts'
import { t } from '../../texts/texts.ts'
import {
  FilterBar,
  ReportDateFilter,
  reportDateFilterHelper,
  SearchInput,
} from '../../widgets/screen/screen.ts'

type DateChoice = Parameters<typeof reportDateFilterHelper.getDateRange>[0]

function rangeOf(choice: DateChoice) {
  const { from: startTime, to: endTime } = reportDateFilterHelper.getDateRange(choice)
  return { startTime, endTime }
}

interface HitchFilterState {
  startTime: string
  endTime: string
  bottleneck?: Bottleneck | undefined
  search?: string | undefined
}

export function useHitchFilters() {
  // Hitches have date filters of their own, not the one that other reports share.
  const [filters, setFilters] = useState<HitchFilterState>(() => rangeOf('range14days'))
  const change = (some: Partial<HitchFilterState>) => setFilters((now) => ({ ...now, ...some }))
  return { filters, change }
}

interface HitchFiltersProps {
  change(some: Partial<HitchFilterState>): void
  /** Further choices. */
  children?: ReactNode
}

export const HitchFilters = ({ change, children }: HitchFiltersProps) => (
  <FilterBar
    right={
      <SearchInput
        placeholder={t('hitchReporter.filters.searchPlaceholder')}
        search={(search) => change({ search: search || undefined })}
      />
    }
  >
    <ReportDateFilter isGlobal={false} onChange={(choice) => change(rangeOf(choice))} />
    {children}
  </FilterBar>
)
