/*
 * Combines a range calendar with a footer that shows the chosen range and offers clear and apply
 * buttons. The owner holds the range: calendar clicks report through onSelectDateRange, and only
 * the apply button calls onSubmitDateRange.
 */
import clsx from 'clsx'

import { dayjs, formatPrefferedDateFormat } from '../../../foundation/dates/dates.ts'
import { t } from '../../../texts/texts.ts'
import { RangeCalendar } from '../../corelib/dates/calendar.tsx'
import type { DateRangePickerProps } from '../../corelib/dates/date-picker.tsx'
import { ButtonStyles } from '../button-styles.ts'
import { usePreferredDateFormat } from '../../../foundation/state/state.ts'

export { getStringDateRange } from '../../corelib/dates/date-range.ts'

/** Has the app kit's buttons, and shows dates in the member's preferred format. */
export function DateRangePicker(props: DateRangePickerProps) {
  const { value, onSelectDateRange, onSubmitDateRange, clearDateRange, disableFutureDate, className } = props
  const { isUKDateFormat } = usePreferredDateFormat()
  const { button, primary, secondary, regular, disabled } = ButtonStyles
  // Both calendar callbacks lead to onSelectDateRange, so the owner also hears about a range that
  // has only been begun. Without a value the footer text is empty and apply is disabled. The clear
  // button appears only if the owner passes clearDateRange, which the date filter does not.
  return (
    <div className={className}>
      <RangeCalendar
        value={value}
        onBegin={onSelectDateRange}
        onSelect={onSelectDateRange}
        maximumDate={disableFutureDate ? dayjs() : undefined}
      />
      <div className="calendarFooter">
        <span className="calendarFooterText">{value && formatPreferredRange(value, isUKDateFormat)}</span>
        {clearDateRange && (
          <button type="button" className={clsx(button, secondary, regular)} onClick={() => clearDateRange()}>
            {t('common.clear')}
          </button>
        )}
        <button
          type="button"
          className={clsx(button, primary, regular, !value && disabled)}
          disabled={!value}
          onClick={() => onSubmitDateRange()}
        >
          {t('common.apply')}
        </button>
      </div>
    </div>
  )
}

/**
 * Taken from the formatter's own parameter, so both ends accept exactly what it accepts.
 */
type Day = Parameters<typeof formatPrefferedDateFormat>[0]['date']

/**
 * Each date is trimmed before joining, so stray spaces from the formatter do not widen the gap
 * around the dash.
 */
export const formatPreferredRange = ({ start, end }: { start: Day; end: Day }, isUKFormat: boolean): string =>
  [start, end].map((date) => formatPrefferedDateFormat({ date, isUKFormat }).trim()).join(' - ')
