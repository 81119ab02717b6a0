import './calendar.css'
import { useState } from 'react'
import { DayPicker } from 'react-day-picker'
import type { Matcher } from 'react-day-picker'

import { dayjs } from '../../../foundation/dates/dates.ts'
import type { DateInput, Dayjs } from '../../../foundation/dates/dates.ts'
import { ChevronIcon, Direction } from '../../../icons/core/core-icons.ts'

/** From the start of the first day to the end of the last one, in local time. */
export interface DateRange {
  start: Dayjs
  end: Dayjs
}

interface Bounds {
  minimumDate?: DateInput
  maximumDate?: DateInput
}

const components = {
  Chevron: ({ orientation }: { orientation?: string }) => (
    <ChevronIcon
      size={16}
      useDefaultColor={false}
      iconDirection={orientation === 'left' ? Direction.left : Direction.right}
    />
  ),
}

function outside({ minimumDate, maximumDate }: Bounds): Matcher[] {
  return [
    ...(minimumDate ? [{ before: dayjs(minimumDate).toDate() }] : []),
    ...(maximumDate ? [{ after: dayjs(maximumDate).toDate() }] : []),
  ]
}

interface DayCalendarProps extends Bounds {
  value?: DateInput
  onSelect(day: Dayjs): void
  /** Focuses the selected day, or today. */
  autoFocus?: boolean
}

export function DayCalendar({ value, onSelect, autoFocus, ...bounds }: DayCalendarProps) {
  const selected = value ? dayjs(value).toDate() : undefined
  const { minimumDate } = bounds
  const firstToCome = minimumDate && dayjs().isBefore(minimumDate) ? dayjs(minimumDate).toDate() : undefined
  return (
    <div className="calendarBox">
      <DayPicker
        mode="single"
        required
        autoFocus={autoFocus}
        selected={selected}
        defaultMonth={selected ?? firstToCome}
        onSelect={(day) => onSelect(dayjs(day))}
        disabled={outside(bounds)}
        components={components}
      />
    </div>
  )
}

interface RangeCalendarProps extends Bounds {
  value?: { start: DateInput; end: DateInput } | null
  /** Called when the second day has been picked. */
  onSelect(range: DateRange): void
  /** Called when the first day has been picked, with a range of only that day. */
  onBegin?(range: DateRange): void
}

const MONTHS = 2

/** Two months side by side. The first click starts a new range and the second one ends it, in either direction. */
export function RangeCalendar({ value, onSelect, onBegin, ...bounds }: RangeCalendarProps) {
  const [begun, setBegun] = useState<Dayjs | null>(null)
  const [pointed, setPointed] = useState<Dayjs | null>(null)
  const range = begun ? between(begun, pointed ?? begun) : value

  function pick(day: Dayjs) {
    setPointed(null)
    setBegun(begun ? null : day)
    if (begun) onSelect(between(begun, day))
    else onBegin?.(between(day, day))
  }

  return (
    <div className="calendarBox">
      <DayPicker
        mode="range"
        numberOfMonths={MONTHS}
        selected={range ? { from: dayjs(range.start).toDate(), to: dayjs(range.end).toDate() } : undefined}
        defaultMonth={firstMonth(value?.end ?? bounds.maximumDate)}
        onSelect={(_, day) => pick(dayjs(day))}
        onDayMouseEnter={(day) => begun && setPointed(dayjs(day))}
        disabled={outside(bounds)}
        components={components}
      />
    </div>
  )
}

const between = (one: Dayjs, other: Dayjs): DateRange =>
  one.isAfter(other)
    ? { start: other.startOf('day'), end: one.endOf('day') }
    : { start: one.startOf('day'), end: other.endOf('day') }

/** The end of the range is in the right one of the two months. */
const firstMonth = (end: DateInput): Date =>
  dayjs(end ?? undefined)
    .subtract(MONTHS - 1, 'month')
    .toDate()
