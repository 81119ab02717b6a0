import { useState } from 'react'

import { Enum } from '../../../../shared/core/enum.ts'
import type { DateInput } from '../../../foundation/dates/dates.ts'
import { dateFilterHelper, labelOf, presetLabels } from './date-filter-helper.ts'
import { DateFilterMenu, DateFilterToggle } from './date-filter-menu.tsx'
import { DATE_FILTER, toStoredText } from './date-filter-selection.ts'
import type { DateFilterSelection } from './date-filter-selection.ts'
import { DateRangePicker } from './date-picker.tsx'
import { Dropdown } from '../menus/dropdown.tsx'
import { useDateFilter } from './use-date-filter.ts'

export { dateFilterHelper } from './date-filter-helper.ts'
export {
  CustomDateFilterCodec,
  CustomDateFilterCodec as LegacyCustomDateFilterCodec,
  DATE_FILTER,
  DATE_FILTER_LOCAL_STORAGE_KEY,
} from './date-filter-selection.ts'

export const DateFilterLocators = Enum(
  'dateFilter_today',
  'dateFilter_7Days',
  'dateFilter_14Days',
  'dateFilter_30Days',
  'dateFilter_90Days',
  'dateFilter_custom',
  'dateFilter_dropdown',
)

interface DateFilterProps {
  onChange?(selection: DateFilterSelection): void
  /** Starts with the stored choice, and stores every new one. */
  isGlobal?: boolean
  /** The text of a choice. The filter changes to it whenever this text changes. */
  date?: string
  minimumDate?: DateInput
  dateRangePosition?: 'left' | 'right'
  className?: string
}

const { getDateFilter, getDateRange, setDateFilter } = dateFilterHelper

const startFrom = (selection: DateFilterSelection) => ({ selection, span: getDateRange(selection) })

export function DateFilter(props: DateFilterProps) {
  const { onChange, isGlobal = true, date, minimumDate, dateRangePosition = 'right', className } = props
  const [adopted, setAdopted] = useState<string>()
  const filter = useDateFilter(
    () => startFrom(isGlobal ? getDateFilter() : DATE_FILTER.range14days),
    (selection) => {
      if (isGlobal) setDateFilter(toStoredText(selection))
      onChange?.(selection)
    },
  )
  if (date !== adopted) {
    setAdopted(date)
    if (date) filter.adopt(startFrom(getDateFilter(date)))
  }

  return (
    <Dropdown
      withBorder
      className={className}
      isOpen={filter.isOpen}
      toggle={filter.toggle}
      dropdownToggle={<DateFilterToggle filter={filter} label={labelOf(filter.selection)} />}
      dropdownContent={
        <DateFilterMenu
          filter={filter}
          labels={presetLabels}
          calendarSide={dateRangePosition}
          calendar={
            <DateRangePicker
              disableFutureDate
              minimumDate={minimumDate}
              value={filter.range}
              onSelectDateRange={filter.setRange}
              onSubmitDateRange={filter.applyRange}
            />
          }
        />
      }
    />
  )
}
