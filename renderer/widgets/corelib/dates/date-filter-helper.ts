import { dayjs } from '../../../foundation/dates/dates.ts'
import type { DateInput } from '../../../foundation/dates/dates.ts'
import { t } from '../../../texts/texts.ts'
import { getDateFilter, readDateFilter, setDateFilter, spanOf } from './date-filter-selection.ts'
import type { DateFilterPreset, DateFilterSelection } from './date-filter-selection.ts'
import { formatRange } from './date-picker.tsx'

export const presetLabels: Record<DateFilterPreset, () => string> = {
  today: () => t('dateFilter.today'),
  range7days: () => t('dateFilter.7days'),
  range14days: () => t('dateFilter.14days'),
  range30days: () => t('dateFilter.30days'),
  range90days: () => t('dateFilter.90days'),
  custom: () => t('overviewPage.custom'),
}

export const labelOf = (selection: DateFilterSelection): string =>
  typeof selection === 'string'
    ? presetLabels[selection]()
    : formatRange({ start: selection.from, end: selection.to })

/** Interval of a report's data points: hours for a single day, days for a longer range. */
export const getDateFilterInterval = (from: DateInput, to: DateInput): '1h' | '1d' =>
  dayjs(from).isSame(to, 'day') ? '1h' : '1d'

export const dateFilterHelper = {
  setDateFilter,
  getDateFilter,
  readDateFilter,
  getDateRange: (selection: DateFilterSelection = getDateFilter()) => spanOf(selection, dayjs()),
  getDateFilterInterval,
  getLabel: () => labelOf(getDateFilter()),
}
