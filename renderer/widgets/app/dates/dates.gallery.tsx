/*
 * Shows the date and time widgets of both kits side by side with live values. A single day feeds
 * the one-day calendar, the start date and the start time, so a pick in one of them shows up in
 * the other two. A single range is shared in the same way by the two range pickers. The remaining
 * samples report to a callback that does nothing, and the filters keep to themselves here.
 */
import { useState } from 'react'
import type { ReactNode } from 'react'

import { dayjs } from '../../../foundation/dates/dates.ts'
import { Example, Row, Section } from '../../../gallery/sheet.tsx'
import { DateFilter as CoreDateFilter } from '../../corelib/dates/date-filter.tsx'
import { DatePickerInput as CoreDatePickerInput } from '../../corelib/dates/date-picker-input.tsx'
import { DatePicker, DateRangePicker as CoreDateRangePicker } from '../../corelib/dates/date-picker.tsx'
import type { DateRange } from '../../corelib/dates/date-picker.tsx'
import { DateFilter } from './date-filter.tsx'
import { DatePickerInput } from './date-picker-input.tsx'
import { DateRangePicker } from './date-range-picker.tsx'
import { TimeInput } from './time-input.tsx'
import { TimePickerInput } from './time-picker-input.tsx'

const nothing = () => {}
/**
 * A fixed local time instead of the clock, so the values derived from it are the same on each
 * visit. The one-day calendar, for example, allows days up to 14 January 2027.
 */
const today = dayjs('2027-01-11T08:14')

const Float = ({ children }: { children: ReactNode }) => (
  <div style={{ borderRadius: 8, background: 'var(--surface-float)', boxShadow: 'var(--shadow-float)' }}>
    {children}
  </div>
)

export default function DatesPage() {
  // Starts as 30 December 2026 to 11 January 2027, which spans a change of month and year. Null
  // stands for no range and is what clearing sets.
  const [range, setRange] = useState<DateRange | null>({ start: today.subtract(12, 'day'), end: today })
  const [day, setDay] = useState(today)
  // Both pickers get identical props from one loop. The order matters, because index 0 is labelled
  // as the core kit.
  const Pickers = [CoreDateRangePicker, DateRangePicker]
  return (
    <>
      <Section title="Date filter">
        <Row>
          <Example name="core kit">
            <CoreDateFilter isGlobal={false} />
          </Example>
          <Example name="app kit">
            <DateFilter />
          </Example>
        </Row>
      </Section>
      <Section title="Calendars">
        <Row>
          <Example name="one day">
            <Float>
              <DatePicker value={day} onSelectDate={setDay} maximumDate={today.add(3, 'day')} />
            </Float>
          </Example>
          {Pickers.map((Picker, kit) => (
            <Example key={kit} name={kit === 0 ? 'a range, core kit' : 'a range, app kit'}>
              <Float>
                <Picker
                  value={range}
                  onSelectDateRange={setRange}
                  onSubmitDateRange={nothing}
                  clearDateRange={() => setRange(null)}
                />
              </Float>
            </Example>
          ))}
        </Row>
      </Section>
      <Section title="Fields">
        <Row>
          <CoreDatePickerInput
            label="Due date"
            required
            dateFormat="DD/MM/YY"
            placeholder="Select a day"
            onSelectDate={nothing}
          />
          <DatePickerInput
            label="Start date"
            required
            value={day.toDate()}
            onChange={([next]) => setDay(dayjs(next))}
          />
          <TimePickerInput
            label="Start time"
            value={day.toDate()}
            onChange={([next]) => setDay(dayjs(next))}
          />
          <TimePickerInput label="Disabled" disabled onChange={nothing} />
          <TimeInput min={0} max={11} initialValue="07" onChange={nothing} />
          <TimeInput min={0} max={59} initialValue="" onChange={nothing} />
        </Row>
      </Section>
    </>
  )
}
