/*
 * Checks the date and time widgets of both kits under a clock frozen at 20 March 2027, 10:30 local
 * time. The filters share one state, the `dateFilter` entry in local storage, which is emptied
 * before each test and read back directly to see what was saved. Most tests render a widget, click
 * through its popup and compare the reported values. Expected times are written as local times and
 * converted, so the results do not depend on the time zone of the machine.
 */
import { createRef } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { dayjs } from '../../../foundation/dates/dates.ts'
import {
  DateFilter as CoreDateFilter,
  dateFilterHelper as coreHelper,
} from '../../corelib/dates/date-filter.tsx'
import { DatePickerInput as CoreDatePickerInput } from '../../corelib/dates/date-picker-input.tsx'
import type { DatePickerInputHandle } from '../../corelib/dates/date-picker-input.tsx'
import {
  DateRangePicker as CoreDateRangePicker,
  getStringDateRange,
} from '../../corelib/dates/date-picker.tsx'
import { act, click, find, findAll, render, type } from '../../testing.tsx'
import { DateFilter, dateFilterHelper } from './date-filter.tsx'
import { DatePickerInput } from './date-picker-input.tsx'
import { DateRangePicker } from './date-range-calendar.tsx'
import { TimeInput } from './time-input.tsx'
import { TimePickerInput } from './time-picker-input.tsx'

// Months count from 0 in this constructor, so 2 is March.
beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2027, 2, 20, 10, 30) })
  // Without this, a choice saved by one test would be the starting choice of the next.
  localStorage.clear()
})
// Restores the real clock, so that the frozen one does not outlast its test.
afterEach(() => void vi.useRealTimers())

/**
 * The raw text, or null if nothing has been saved yet.
 */
const stored = () => localStorage.getItem('dateFilter')
/**
 * Reads the text as local time and gives the same moment in UTC, the form in which ranges are
 * stored.
 */
const local = (text: string) => dayjs(text).toISOString()
/**
 * Accepts either attribute, because this one helper finds the opening control in both kits.
 */
const toggle = () => find('[aria-expanded], [aria-haspopup]')
/**
 * Matches a part of the label. "March 1" would also match the 10th to the 19th, which is why some
 * tests ask for "March 1st" or "March 3rd".
 */
const day = (label: string) => find(`button[aria-label*="${label}"]`) as HTMLButtonElement

// Both kits start at local midnight, so seven days before 20 March is 13 March at 00:00. They
// differ in the end: the core kit stops at the current moment, the app kit exactly one day later.
// A stored range with unreadable dates gives the same result as "today".
test.each([
  { text: 'range7days', from: '2027-03-13', core: '2027-03-20T10:30', app: '2027-03-21T10:30' },
  { text: 'range90days', from: '2026-12-20', core: '2027-03-20T10:30', app: '2027-03-21T10:30' },
  { text: 'today', from: '2027-03-20', core: '2027-03-20T10:30', app: '2027-03-21T10:30' },
  {
    text: '{"from":"soon","to":"later"}',
    from: '2027-03-20',
    core: '2027-03-20T10:30',
    app: '2027-03-21T10:30',
  },
])('both kits calculate the range of "$text"', ({ text, from, core, app }) => {
  // Written through the app helper alone, and then read by both, so the case also covers the
  // shared storage.
  dateFilterHelper.setDateFilter(text)
  expect(coreHelper.getDateRange()).toEqual({ from: local(from), to: local(core) })
  expect(dateFilterHelper.getDateRange()).toEqual({ from: local(from), to: local(app) })
})

test('an invalid stored choice is replaced by the last 14 days', () => {
  // The storage is still empty here. Asking for the label is what writes the default, so this must
  // come before the check of the stored text.
  expect(coreHelper.getLabel()).toBe('Last 14 days')
  expect(stored()).toBe('range14days')
  // Has the form of a known choice, but is not one of them.
  localStorage.setItem('dateFilter', 'range15days')
  expect(dateFilterHelper.getDateFilter()).toBe('range14days')
  expect(stored()).toBe('range14days')
})

test('both kits share the stored choice', () => {
  const onChange = vi.fn()
  const { rerender } = render(<DateFilter key="app" onChange={onChange} />)
  expect(toggle().textContent).toBe('Date: Last 14 days')
  click(toggle())
  click(find('button', 'Last 24 hours'))
  // The inner empty list means one call without arguments: the app filter tells its owner that
  // something changed, not what.
  expect([toggle().textContent, onChange.mock.calls, stored()]).toEqual([
    'Date: Last 24 hours',
    [[]],
    'today',
  ])
  // Mounts the other kit on the same storage. The stored "today" is called "Last 24 hours" in the
  // app kit and "Today" in the core kit.
  rerender(<CoreDateFilter key="core" />)
  expect(toggle().textContent).toBe('Today')
})

test('a custom range can be selected and applied, and is stored up to its last millisecond', () => {
  const onChange = vi.fn()
  render(<CoreDateFilter onChange={onChange} />)
  click(toggle())
  click(find('button', 'Custom'))
  // The day after the frozen date cannot be picked.
  expect(day('March 21').disabled).toBe(true)
  // The later day is clicked first, to show that the two ends are put in order.
  click(day('March 3rd'))
  click(day('March 1st'))
  // Picking days saves nothing yet. The text is still the default, and only "Apply" replaces it.
  expect(stored()).toBe('range14days')
  click(find('button', 'Apply'))
  const range = { from: local('2027-03-01'), to: local('2027-03-03T23:59:59.999') }
  expect(onChange.mock.calls).toEqual([[range]])
  expect(JSON.parse(stored() ?? '')).toEqual(range)
  expect(toggle().textContent).toBe('01 Mar 2027 - 03 Mar 2027')
  expect(findAll('button', 'Custom')).toHaveLength(0)
})

test('a single day is a valid range', () => {
  const onChange = vi.fn()
  render(<CoreDateFilter onChange={onChange} />)
  click(toggle())
  click(find('button', 'Custom'))
  // One click is enough: the day serves as both start and end, from 00:00 to 23:59:59.999.
  click(day('March 3rd'))
  click(find('button', 'Apply'))
  const range = { from: local('2027-03-03'), to: local('2027-03-03T23:59:59.999') }
  expect(onChange.mock.calls).toEqual([[range]])
})

test('a local filter neither reads nor writes the stored choice, and follows its `date` prop', () => {
  localStorage.setItem('dateFilter', 'today')
  const { rerender } = render(<CoreDateFilter isGlobal={false} />)
  // The default appears although "today" is stored.
  expect(toggle().textContent).toBe('Last 14 days')
  click(toggle())
  click(find('button', 'Last 30 days'))
  expect(stored()).toBe('today')
  // The prop wins over the choice of 30 days made just before.
  rerender(<CoreDateFilter isGlobal={false} date="range7days" />)
  expect(toggle().textContent).toBe('Last 7 days')
})

test('a range is converted to two ISO texts, or to empty ones', () => {
  const range = { start: dayjs('2027-03-01'), end: dayjs('2027-03-03') }
  const texts = { startTime: local('2027-03-01'), endTime: local('2027-03-03T23:59:59.999') }
  expect([getStringDateRange(range), getStringDateRange()]).toEqual([texts, { startTime: '', endTime: '' }])
})

test('"Apply" is disabled without a range', () => {
  render(<CoreDateRangePicker onSelectDateRange={vi.fn()} onSubmitDateRange={vi.fn()} />)
  expect((find('button', 'Apply') as HTMLButtonElement).disabled).toBe(true)
  expect(find('.calendarFooterText').textContent).toBe('')
})

test('a selected range stays when the owner renders again', () => {
  const onChange = vi.fn()
  const page = () => {
    // Each render creates new date objects with equal times. If the picker compared them by
    // identity, the render between the two clicks would throw away the half-finished selection.
    const selectionRange = { startDate: new Date(2027, 2, 1), endDate: new Date(2027, 2, 3) }
    return <DateRangePicker selectionRange={selectionRange} onChange={onChange} />
  }
  const { rerender } = render(page())
  click(day('March 10'))
  rerender(page())
  click(day('March 12'))
  const range = { startDate: new Date(2027, 2, 10), endDate: dayjs('2027-03-12').endOf('day').toDate() }
  // The first click alone reports nothing. After the second, the owner gets a list with one range,
  // whose end is moved to the last millisecond of its day.
  expect(onChange.mock.calls).toEqual([[[range]]])
})

test('the core date field reports dates in its own format, and its default until another day is picked', () => {
  const onSelectDate = vi.fn()
  const handle = createRef<DatePickerInputHandle>()
  render(
    <CoreDatePickerInput
      ref={handle}
      dateFormat="DD/MM/YY"
      defaultSelectedDate={new Date(2027, 2, 8)}
      onSelectDate={onSelectDate}
    />,
  )
  const field = find('input') as HTMLInputElement
  expect(field.value).toBe('08/03/27')
  click(field)
  click(day('March 5'))
  expect([field.value, findAll('.popupBox')]).toEqual(['05/03/27', []])
  // The handle is called outside of an event, so `act` makes React finish the update before the
  // calls are read.
  act(() => handle.current?.clearDate())
  // The first report comes from mounting, the second from the click, and the third from clearing,
  // which goes back to the default day rather than to an empty field.
  expect(onSelectDate.mock.calls.flat()).toEqual(['08/03/27', '05/03/27', '08/03/27'])
})

test('a default day is reported only once, even when the owner creates a new date in every render', () => {
  const onSelectDate = vi.fn()
  const page = () => (
    <CoreDatePickerInput dateFormat="DD/MM/YY" defaultSelectedDate={dayjs()} onSelectDate={onSelectDate} />
  )
  const { rerender } = render(page())
  // Moves the clock to the next day, so the second render passes a default that differs in its day
  // and not only in its identity.
  vi.setSystemTime(new Date(2027, 2, 21))
  rerender(page())
  expect(onSelectDate.mock.calls).toEqual([['20/03/27']])
})

test('the app date field opens when its owner sets isOpen, and reports when it closes', () => {
  const [onChange, setIsOpen] = [vi.fn(), vi.fn()]
  const page = (isOpen: boolean) => (
    <DatePickerInput
      minDate="15/03/2027"
      maxDate="today"
      onChange={onChange}
      isOpen={isOpen}
      setIsOpen={setIsOpen}
    />
  )
  // Starts closed, so that it is the change to true that opens the popup.
  const { rerender } = render(page(false))
  rerender(page(true))
  // The lower limit itself can be picked. "today" resolves to 20 March, so the 21st is off.
  expect([day('March 14').disabled, day('March 15').disabled, day('March 21').disabled]).toEqual([
    true,
    false,
    true,
  ])
  click(day('March 16'))
  expect(onChange.mock.calls).toEqual([[[new Date(2027, 2, 16)]]])
  expect(setIsOpen.mock.calls).toEqual([[false]])
})

test('the time field picks hour, minute and AM or PM within its limits', () => {
  const onChange = vi.fn()
  const value = new Date(2027, 2, 20, 14, 5)
  render(<TimePickerInput value={value} minTime="13:30" onChange={onChange} />)
  const field = find('input') as HTMLInputElement
  expect(field.value).toBe('2:05 PM')
  click(field)
  // The owner never passes a new value back, so each click starts from 14:05 again. Hour 12 gives
  // 12:05, which is raised to 13:30; minute 45 gives 14:45; AM gives 02:05, which is raised to
  // 13:30 too.
  for (const name of ['Hour 12', 'Minute 45', 'AM']) click(find('button', name))
  const times = onChange.mock.calls.map(([[time]]) => dayjs(time).format('HH:mm'))
  expect(times).toEqual(['13:30', '14:45', '13:30'])
})

test('an empty time field has nothing selected, and keeps the first choice', () => {
  const onChange = vi.fn()
  render(<TimePickerInput onChange={onChange} />)
  click(find('input'))
  expect(findAll('[aria-pressed=true]')).toEqual([])
  click(find('button', 'Hour 3'))
  // An empty field starts from noon, so hour 3 is read as an afternoon hour.
  expect(dayjs(onChange.mock.calls[0]![0][0]).format('HH:mm')).toBe('15:00')
})

test('a two-digit field refuses values outside its limits, and pads the others', () => {
  const onChange = vi.fn()
  render(<TimeInput min={0} max={11} initialValue="" onChange={onChange} />)
  const field = find('input') as HTMLInputElement
  // React's `onBlur` listens to the bubbling `focusout` event, so this is the event to send.
  const leave = () => act(() => void field.dispatchEvent(new FocusEvent('focusout', { bubbles: true })))
  expect(field.placeholder).toBe('--')
  leave()
  // Empty text counts as 0, which is within the limits and is then padded.
  expect(field.value).toBe('00')
  // In turn: above the maximum, longer than two digits, not a number, and a sign, which is not a
  // digit.
  for (const refused of ['12', '007', '1a', '-1']) {
    type(field, refused)
    expect(field.value).toBe('00')
  }
  type(field, '7')
  leave()
  click(find('[title=Later]'))
  expect(field.value).toBe('08')
  type(field, '11')
  click(find('[title=Later]'))
  expect(field.value).toBe('11')
  // Refused edits and the last click, made at the maximum, are missing here because they leave the
  // text unchanged.
  expect(onChange.mock.calls.flat()).toEqual(['', '00', '7', '07', '08', '11'])
})
