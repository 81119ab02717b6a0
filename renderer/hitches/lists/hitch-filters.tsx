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

const { getDateRange, readDateFilter } = reportDateFilterHelper

type DateChoice = NonNullable<ReturnType<typeof readDateFilter>>

function rangeOf(choice: DateChoice) {
  const { from: startTime, to: endTime } = getDateRange(choice)
  return { startTime, endTime }
}

interface HitchFilterState {
  startTime: string
  endTime: string
  bottleneck?: Bottleneck | undefined
  search?: string | undefined
}

/** `firstDates` is a date filter from another list's `dates`. */
export function useHitchFilters(firstDates = '') {
  // The lists of hitches don't use the date filter that the other reports share.
  const [dates, setDates] = useState(() => readDateFilter(firstDates) ?? 'range14days')
  const [filters, setFilters] = useState<HitchFilterState>(() => rangeOf(dates))
  const change = (some: Partial<HitchFilterState>) => setFilters((now) => ({ ...now, ...some }))

  function changeDates(choice: DateChoice) {
    setDates(choice)
    change(rangeOf(choice))
  }
  return {
    filters,
    change,
    /** As a string, so that it fits into a URL. */
    dates: typeof dates === 'string' ? dates : JSON.stringify(dates),
    changeDates,
  }
}

interface HitchFiltersProps {
  filtering: ReturnType<typeof useHitchFilters>
  /** More filters. */
  children?: ReactNode
}

export const HitchFilters = ({ filtering, children }: HitchFiltersProps) => (
  <FilterBar
    right={
      <SearchInput
        placeholder={t('hitchReporter.filters.searchPlaceholder')}
        search={(search) => filtering.change({ search: search || undefined })}
      />
    }
  >
    <ReportDateFilter isGlobal={false} date={filtering.dates} onChange={filtering.changeDates} />
    {children}
  </FilterBar>
)
