import { RangeCalendar } from '../../corelib/dates/calendar.tsx'
import styles from './date-range-picker.module.css'

interface SelectionRange {
  startDate: Date
  endDate: Date
}

interface DateRangePickerProps {
  selectionRange: SelectionRange
  /** Receives a list with the new range as its only element. */
  onChange(ranges: SelectionRange[]): void
  maxDate?: Date
}

/** A calendar without a footer. Its owner keeps the selected range. */
export const DateRangePicker = ({ selectionRange, onChange, maxDate }: DateRangePickerProps) => (
  <div className={styles.dateRangePickerComponent}>
    <RangeCalendar
      value={{ start: selectionRange.startDate, end: selectionRange.endDate }}
      maximumDate={maxDate}
      onSelect={({ start, end }) => onChange([{ startDate: start.toDate(), endDate: end.toDate() }])}
    />
  </div>
)
