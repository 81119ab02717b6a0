import { RangeCalendar } from '../../corelib/dates/calendar.tsx'
import styles from './date-range-picker.module.css'

interface SelectionRange {
  startDate: Date
  endDate: Date
}

interface DateRangePickerProps {
  selectionRange: SelectionRange
  /** Called with the list of ranges, which holds the new one. */
  onChange(ranges: SelectionRange[]): void
  maxDate?: Date
}

/** A calendar around the owner's one range, without a footer. */
export const DateRangePicker = ({ selectionRange, onChange, maxDate }: DateRangePickerProps) => (
  <div className={styles.dateRangePickerComponent}>
    <RangeCalendar
      value={{ start: selectionRange.startDate, end: selectionRange.endDate }}
      maximumDate={maxDate}
      onSelect={({ start, end }) => onChange([{ startDate: start.toDate(), endDate: end.toDate() }])}
    />
  </div>
)
