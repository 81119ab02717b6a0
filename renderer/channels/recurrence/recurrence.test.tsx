import { Frequency } from 'rrule'
import { expect, test, vi } from 'vitest'

import { act, click, find, findAll, render, type } from '../../widgets/testing.tsx'
import { getOrdinalSuffix } from './recurrence-text.ts'
import { getRecurrenceText, isOnce, readSchedule, RecurrenceForm, writeSchedule } from './recurrence.ts'
import type { Recurrence } from './recurrence.ts'

const { DAILY, WEEKLY, MONTHLY, YEARLY } = Frequency

/** A Monday at six in the morning. */
const start = new Date(2027, 2, 22, 6)

test.each<[string, string, Recurrence]>([
  ['Repeat every 3 day', 'Ends after 4 occurences', { freq: DAILY, interval: 3, count: 4 }],
  [
    'Repeat every 2 week on monday, wednesday',
    'Never ends',
    { freq: WEEKLY, interval: 2, byweekday: [0, 2] },
  ],
  ['Repeat every 3 month on 15th day', 'Never ends', { freq: MONTHLY, interval: 3, bymonthday: 15 }],
  [
    'Repeat every 1 month on the last week on monday, tuesday, wednesday, thursday, friday',
    'Ends on 09 Apr 2027',
    {
      freq: MONTHLY,
      interval: 1,
      bysetpos: -1,
      byweekday: [0, 1, 2, 3, 4],
      until: new Date(2027, 3, 9),
    },
  ],
  ['', '', { freq: YEARLY, interval: 1, count: 2, until: new Date(2027, 3, 9) }],
])('"%s. %s" describes a rule, also after the backend has stored it', (repetation, ends, rule) => {
  expect(getRecurrenceText(rule)).toEqual({ repetation, ends })
  expect(getRecurrenceText(readSchedule(writeSchedule(start, rule))!)).toEqual({ repetation, ends })
})

test('the days of a month get English endings', () => {
  const days = [1, 2, 3, 4, 11, 12, 13, 21, 22, 23, 31, 111]
  expect(days.map(getOrdinalSuffix).join(' ')).toBe(
    '1st 2nd 3rd 4th 11th 12th 13th 21st 22nd 23rd 31st 111th',
  )
})

test('a schedule has the local time with its zone, and ends after its last day', () => {
  vi.stubEnv('TZ', 'Asia/Jakarta')
  const monday = new Date(2027, 2, 22, 6)
  const rule = { freq: WEEKLY, interval: 1, byweekday: [0], until: new Date(2027, 3, 5) }
  const lines = writeSchedule(monday, rule)
  vi.unstubAllEnvs()
  expect(lines).toEqual({
    dtstart: 'DTSTART;TZID=Asia/Jakarta:20270322T060000',
    rrule: 'RRULE:FREQ=WEEKLY;INTERVAL=1;BYDAY=MO;UNTIL=20270405T165959Z',
  })
})

test('a series shows its last day in its own time zone, also to members far in the east', () => {
  const lines = {
    dtstart: 'DTSTART;TZID=Europe/Berlin:20270322T180000',
    rrule: 'RRULE:FREQ=DAILY;INTERVAL=1;UNTIL=20270326T225959Z',
  }
  vi.stubEnv('TZ', 'Asia/Tokyo')
  const { ends } = getRecurrenceText(readSchedule(lines)!)
  vi.unstubAllEnvs()
  expect(ends).toBe('Ends on 26 Mar 2027')
})

test('a single event is recognised by its rule, and an invalid rule gives null', () => {
  const once = writeSchedule(start)
  expect(once.rrule.split(/[:;]/).toSorted()).toEqual(['COUNT=1', 'FREQ=DAILY', 'INTERVAL=1', 'RRULE'])
  expect(isOnce(readSchedule(once)!)).toBe(true)
  expect(isOnce(readSchedule(writeSchedule(start, { freq: DAILY, interval: 1 }))!)).toBe(false)
  expect(readSchedule({ dtstart: once.dtstart, rrule: 'RRULE:FREQ=SOMETIMES' })).toBe(null)
})

function openForm(defaultValues?: Recurrence) {
  const onChange = vi.fn<(rule: Recurrence) => void>()
  render(<RecurrenceForm defaultValues={defaultValues} onChange={onChange} />)
  return { rule: () => onChange.mock.lastCall![0] }
}

const choose = (current: string, next: string) => {
  click(find('button[aria-haspopup]', current))
  click(find('[role=menuitemradio]', next))
}
const number = (name: string) => find('input[type=number]', name)

test('changing the unit resets the days, except for weekdays', () => {
  const { rule } = openForm({ freq: WEEKLY, interval: 1, byweekday: [2] })
  click(find('[role=checkbox]', 'Mon'))
  expect(rule().byweekday).toEqual([2, 0])
  click(find('[role=checkbox]', 'Wed'))
  expect(rule()).toEqual({ freq: WEEKLY, interval: 1, byweekday: [0] })
  choose('Week', 'Month')
  expect(rule()).toEqual({ freq: MONTHLY, interval: 1, bymonthday: 1 })
  click(find('[role=radio]', 'On the'))
  choose('First', 'Last')
  choose('Monday', 'Weekend')
  expect(rule()).toEqual({ freq: MONTHLY, interval: 1, bysetpos: -1, byweekday: [5, 6] })
  choose('Month', 'Week')
  expect(rule()).toEqual({ freq: WEEKLY, interval: 1, byweekday: [5, 6] })
  choose('Week', 'Day')
  choose('Day', 'Week')
  expect(rule()).toEqual({ freq: WEEKLY, interval: 1 })
})

test('the form shows the rule that it gets', () => {
  openForm({ freq: MONTHLY, interval: 1, bysetpos: 2, byweekday: [4], count: 3 })
  const chosen = findAll('[role=radio][aria-checked=true]').map(
    (radio) => document.getElementById(radio.getAttribute('aria-labelledby')!)?.textContent,
  )
  expect(chosen).toEqual(['On the', 'After'])
  expect(number('occurences')).toHaveProperty('value', '3')
})

test('an emptied interval stays empty until the field is left, but a count is at least 1', () => {
  const { rule } = openForm()
  act(() => number('Repeat every').focus())
  type(number('Repeat every'), '')
  expect(rule().interval).toBe(0)
  click(find('[role=radio]', 'After'))
  expect(rule().interval).toBe(1)
  expect(document.activeElement).toBe(number('occurences'))
  expect(rule().count).toBe(1)
  type(number('occurences'), '')
  expect(rule().count).toBe(1)
  click(find('[role=radio]', 'Never'))
  expect(rule().count).toBeUndefined()
})
