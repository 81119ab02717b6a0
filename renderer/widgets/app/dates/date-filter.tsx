/*
 * Lets the member choose a preset period or a custom range from a dropdown. The hook reads the
 * current selection and span through dateFilterHelper and runs a callback for each choice, which
 * stores the selection and then tells the owner. The calendar edits the hook's range, and
 * submitting it goes through applyRange.
 */
import { t } from '../../../texts/texts.ts'
import { DateFilterMenu, DateFilterToggle } from '../../corelib/dates/date-filter-menu.tsx'
import { toStoredText } from '../../corelib/dates/date-filter-selection.ts'
import type { DateFilterPreset, DateFilterSelection } from '../../corelib/dates/date-filter-selection.ts'
import { useDateFilter } from '../../corelib/dates/use-date-filter.ts'
import { dateFilterHelper } from './date-filter-helper.ts'
import { DateRangePicker, formatPreferredRange } from './date-range-picker.tsx'
import { Dropdown } from '../menus/dropdown.tsx'
import { usePreferredDateFormat } from '../../../foundation/state/state.ts'

export {
  CustomDateFilterCodec,
  DATE_FILTER,
  DATE_FILTER_LOCAL_STORAGE_KEY,
} from '../../corelib/dates/date-filter-selection.ts'
export { dateFilterHelper } from './date-filter-helper.ts'

/**
 * Functions and not texts, so that each label is translated when it is shown and not once at
 * module load. The Record type makes a preset without a label a compile error.
 */
const presetLabels: Record<DateFilterPreset, () => string> = {
  today: () => t('AppComponent.common.dateFilter.today'),
  range7days: () => t('AppComponent.common.dateFilter.7days'),
  range14days: () => t('AppComponent.common.dateFilter.14days'),
  range30days: () => t('AppComponent.common.dateFilter.30days'),
  range90days: () => t('AppComponent.common.dateFilter.90days'),
  custom: () => t('AppComponent.common.custom'),
}

interface DateFilterProps {
  /** Called after every choice. The owner then reads the new range with `getDateRange`. */
  onChange?(): void
  className?: string
  clickData?: string
}

export function DateFilter({ onChange, className, clickData }: DateFilterProps) {
  const { isUKDateFormat } = usePreferredDateFormat()
  const filter = useDateFilter(
    () => ({ selection: dateFilterHelper.getDateFilter(), span: dateFilterHelper.getDateRange() }),
    (selection) => {
      // Must come before onChange: the owner reads the range back through the helper there, and
      // would otherwise get the previous one.
      dateFilterHelper.setDateFilter(toStoredText(selection))
      onChange?.()
    },
  )
  return (
    <Dropdown
      withBorder
      className={className}
      clickData={clickData}
      isOpen={filter.isOpen}
      toggle={filter.toggle}
      dropdownToggle={<DateFilterToggle filter={filter} label={labelOf(filter.selection, isUKDateFormat)} />}
      dropdownContent={
        <DateFilterMenu
          filter={filter}
          labels={presetLabels}
          calendar={
            <DateRangePicker
              disableFutureDate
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

function labelOf(selection: DateFilterSelection, isUKDateFormat: boolean): string {
  // Presets are strings, and a custom range is an object with from and to. The custom range is
  // shown as its two dates, without the prefix that presets get.
  if (typeof selection !== 'string') {
    return formatPreferredRange({ start: selection.from, end: selection.to }, isUKDateFormat)
  }
  // No space is added here, so a gap between the prefix and the label has to come from the prefix
  // text.
  return t('AppComponent.common.dateFilter.date') + presetLabels[selection]()
}
