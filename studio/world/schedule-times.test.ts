/*
 * Checks the next time of a schedule against fixed moments, one row per case: title, start line,
 * rule, current date and expected time in UTC. Null stands for no next time, whether the schedule
 * is over or cannot be read.
 */
import { expect, test } from 'vitest'

import { findNextTime } from './schedule-times.ts'

/**
 * Monday 06:00 in Jakarta, seven hours ahead of UTC, is Sunday 23:00 in UTC.
 */
const jakarta = 'DTSTART;TZID=Asia/Jakarta:20270322T060000'
/**
 * 18:00 in Berlin is 17:00 in UTC until summer time starts on 28 March 2027, and 16:00 after that.
 */
const berlin = 'DTSTART;TZID=Europe/Berlin:20270322T180000'

test.each([
  ['a Monday that is still Sunday in UTC', jakarta, 'FREQ=WEEKLY;BYDAY=MO', '2027-03-23', '2027-03-28T23:00'],
  ['the same hour in summer time', berlin, 'FREQ=WEEKLY;BYDAY=MO', '2027-03-23', '2027-03-29T16:00'],
  [
    'the evening of the last day',
    berlin,
    'FREQ=DAILY;UNTIL=20270324T225959Z',
    '2027-03-24',
    '2027-03-24T17:00',
  ],
  ['nothing after it', berlin, 'FREQ=DAILY;UNTIL=20270324T225959Z', '2027-03-25', null],
  ['a start in UTC', 'DTSTART:20270322T060000Z', 'FREQ=DAILY;COUNT=1', '2027-03-20', '2027-03-22T06:00'],
  ['nothing without a start', 'RDATE:20270322', 'FREQ=DAILY', '2027-03-20', null],
  ['nothing in nonsense', berlin, 'FREQ=SOMETIMES', '2027-03-20', null],
])('the next time of a schedule: %s', (_, dtstart, rule, now, next) => {
  const found = findNextTime({ dtstart, rrule: `RRULE:${rule}` }, Date.parse(now))
  expect(found?.toISOString().slice(0, 16) ?? null).toBe(next)
})
