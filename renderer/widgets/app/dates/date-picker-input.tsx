/*
 * Shows a single date in a text field that opens a day calendar. Choosing a day reports it to the
 * owner and then closes the calendar; the shown text follows value, so it changes only when the
 * owner passes the new date back.
 */
import { COMMON_FORMAT_DATE_WITH_SLASH, dayjs } from '../../../foundation/dates/dates.ts'
import type { DateInput } from '../../../foundation/dates/dates.ts'
import { CalendarIcon } from '../../../icons/core/core-icons.ts'
import { DayCalendar } from '../../corelib/dates/calendar.tsx'
import { PickerField } from './picker-field.tsx'
import type { PickerFieldProps } from './picker-field.tsx'

interface DatePickerInputProps extends PickerFieldProps {
  value?: DateInput
  /** Receives a list with the chosen day as its only element. */
  onChange(days: Date[]): void
  /** A date, a text such as "21/12/2026", or "today". */
  minDate?: Date | string
  maxDate?: Date | string
}

export function DatePickerInput({ value, onChange, minDate, maxDate, ...field }: DatePickerInputProps) {
  return (
    <PickerField
      {...field}
      icon={<CalendarIcon size={16} />}
      placeholder="dd/mm/yyyy"
      text={value ? dayjs(value).format(COMMON_FORMAT_DATE_WITH_SLASH) : ''}
    >
      {(close) => (
        <DayCalendar
          autoFocus
          value={value}
          minimumDate={readBound(minDate)}
          maximumDate={readBound(maxDate)}
          onSelect={(day) => {
            onChange([day.toDate()])
            close()
          }}
        />
      )}
    </PickerField>
  )
}

/**
 * Turns a bound into a date. The text "21/12/2026" splits into 21, 12 and 2026 and becomes new
 * Date(2026, 11, 21), local midnight, because months count from 0. A text with a missing, zero or
 * non-numeric part yields undefined, which means no bound.
 */
function readBound(bound: Date | string | undefined): Date | undefined {
  if (typeof bound !== 'string') return bound
  if (bound === 'today') return new Date()
  const [day, month, year] = bound.split('/').map(Number)
  return day && month && year ? new Date(year, month - 1, day) : undefined
}
