import clsx from 'clsx'

import { COMMON_FORMAT_DATE, dayjs, formatDate } from '../../../foundation/dates/dates.ts'
import type { DateInput, Dayjs } from '../../../foundation/dates/dates.ts'
import { t } from '../../../texts/texts.ts'
import { Button } from '../button.tsx'
import { DayCalendar, RangeCalendar } from './calendar.tsx'
import type { DateRange } from './calendar.tsx'

export type { DateRange } from './calendar.tsx'
export { getStringDateRange } from './date-range.ts'

interface DatePickerProps {
  value?: DateInput
  onSelectDate(day: Dayjs): void
  minimumDate?: DateInput
  maximumDate?: DateInput
  autoFocus?: boolean
  className?: string
}

export const DatePicker = ({ className, onSelectDate, ...calendar }: DatePickerProps) => (
  <div className={className}>
    <DayCalendar {...calendar} onSelect={onSelectDate} />
  </div>
)

export interface DateRangePickerProps {
  value?: DateRange | null
  onSelectDateRange(range: DateRange): void
  onSubmitDateRange(): void
  /** Adds a "Clear" button to the footer. */
  clearDateRange?(): void
  disableFutureDate?: boolean
  className?: string
}

export function DateRangePicker(props: DateRangePickerProps & { minimumDate?: DateInput }) {
  const { value, onSelectDateRange, onSubmitDateRange, clearDateRange, disableFutureDate } = props
  return (
    <div className={clsx('dateRangePicker', props.className)}>
      <RangeCalendar
        value={value}
        onBegin={onSelectDateRange}
        onSelect={onSelectDateRange}
        minimumDate={props.minimumDate}
        maximumDate={disableFutureDate ? dayjs() : undefined}
      />
      <div className="calendarFooter">
        <span className="calendarFooterText">{value && formatRange(value)}</span>
        {clearDateRange && (
          <Button buttonVariant="secondary" onClick={() => clearDateRange()}>
            {t('common.clear')}
          </Button>
        )}
        <Button disabled={!value} onClick={() => onSubmitDateRange()}>
          {t('common.apply')}
        </Button>
      </div>
    </div>
  )
}

export const formatRange = ({ start, end }: { start: DateInput; end: DateInput }): string =>
  [start, end].map((day) => formatDate(day, COMMON_FORMAT_DATE)).join(' - ')
