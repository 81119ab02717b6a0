/*
 * Checks the formatters, date filters, durations and the countdown hook against fixed texts and
 * dates. The clock is set to `date` before each test, so the filters and the countdown, which
 * depend on the current time, have predictable results. The arguments of `test.each` are evaluated
 * while the tests are collected, before that clock is set, so the tables build their values from
 * `date` or from explicit parts.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'

import { act, renderHook } from '../testing/render.tsx'
import {
  buildName,
  calculateDaysDifference,
  calculateRemainingTime,
  COMMON_FORMAT_DATE_TIME_WITH_TIMEZONE,
  COMMON_FORMAT_DAY_TIMESTAMP,
  DateFilterHelper,
  formatDate,
  formatDatetime,
  formatDuration,
  formatNumberToDuration,
  formatPrefferedDateFormat,
  getLocalTimeZone,
  normalizeDuration,
  RFC3339_DATE_FORMAT,
  TIME_NO_SECOND_FORMAT,
  useCountdown,
} from './dates.ts'

/**
 * Months count from zero, so 3 is April. The parts are local time, which lets most expected texts
 * hold in whatever time zone the tests run.
 */
const date = new Date(2022, 3, 13, 14, 5, 9)
const afterSeconds = (seconds: number) => new Date(date.getTime() + seconds * 1000)

beforeEach(() => void vi.useFakeTimers({ now: date }))
// Restoring the mocks undoes the spy on `getTimezoneOffset`, which would otherwise shift the local
// time of later tests.
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test.each([
  ['the default', formatDate(date), '13 Apr 2022 14:05'],
  ['a date with seconds', formatDatetime(date), '13 Apr 2022 14:05:09'],
  ['a short weekday', formatDate(date, COMMON_FORMAT_DAY_TIMESTAMP), 'Wed, 13 Apr 2022 14:05:09'],
  ['a literal letter', formatDate(date, RFC3339_DATE_FORMAT), '2022-04-13T14:05:09Z'],
  ['the day first', formatPrefferedDateFormat({ date }), '13 Apr 2022 '],
  ['the month first', formatPrefferedDateFormat({ date, isUKFormat: true }), 'Apr 13 2022 '],
  [
    'a comma and the time',
    formatPrefferedDateFormat({ date, hasCommaSeparator: true, extraFormat: TIME_NO_SECOND_FORMAT }),
    '13 Apr 2022, 14:05',
  ],
  ['an invalid date', formatDate(''), ''],
])('formats %s', (_, text, expected) => expect(text).toBe(expected))

// Only the shape of the offset is checked, because its value depends on the machine's time zone.
test('a long date includes its UTC offset', () => {
  expect(formatDate(date, COMMON_FORMAT_DATE_TIME_WITH_TIMEZONE)).toMatch(
    /^April 13th, 2022 at 02:05 PM UTC[+-]\d\d:\d\d$/,
  )
})

// `getTimezoneOffset` is positive west of UTC, while the shown zone is positive east of it: -330
// becomes 330 minutes east, and 330 / 60 gives 5.5.
test.each([
  [-330, 'GMT+5.5'],
  [0, 'GMT+0'],
  [300, 'GMT-5'],
])('the time zone %i minutes west of UTC is %s', (westMinutes, zone) => {
  vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(westMinutes)
  expect(getLocalTimeZone()).toBe(zone)
})

// The id is cut at its first hyphen. An empty `created_at` is an invalid date and formats as an
// empty text, so the parentheses are left out too.
test('a build without a name is called by its id and date', () => {
  const build = { id: '9f1c-77', build_name: '', created_at: date.toISOString() }
  expect(buildName(build)).toBe('9f1c (13 Apr 2022, 14:05:09)')
  expect(buildName(build, true)).toBe('9f1c (Apr 13 2022, 14:05:09)')
  expect(buildName({ ...build, build_name: 'Nightly' }, true)).toBe('Nightly')
  expect(buildName({ ...build, created_at: '' })).toBe('9f1c')
  expect(buildName(null, true)).toBe('')
})

// One second short of a day counts as 0 days. A past date gives a positive number.
test('day differences are rounded toward zero', () => {
  expect([afterSeconds(-86_399), afterSeconds(-3 * 86_400)].map(calculateDaysDifference)).toEqual([0, 3])
})

describe('date filters', () => {
  const { builtIns, equal, toStartAndEndTime } = DateFilterHelper
  const custom = { t: 'custom', startDate: 1, endDate: 2 } as const

  // Today spans the whole calendar day up to its last millisecond, whereas the ranges end at the
  // current moment and start at the same time of day, so many days earlier.
  test.each([
    [builtIns.today, new Date(2022, 3, 13), new Date(2022, 3, 13, 23, 59, 59, 999)],
    [builtIns.range7days, new Date(2022, 3, 6, 14, 5, 9), date],
    [builtIns.range14days, new Date(2022, 2, 30, 14, 5, 9), date],
    [builtIns.range30days, new Date(2022, 2, 14, 14, 5, 9), date],
    [builtIns.range90days, new Date(2022, 0, 13, 14, 5, 9), date],
    [custom, new Date(1), new Date(2)],
  ])('the filter %j has the right start and end', (filter, startTime, endTime) => {
    expect(toStartAndEndTime(filter)).toEqual({ startTime, endTime })
  })

  // Custom filters are compared by their content, so a copy is equal.
  test.each([
    [custom, { ...custom }, true],
    [custom, { ...custom, endDate: 3 }, false],
    [custom, builtIns.today, false],
    [builtIns.today, builtIns.today, true],
  ])('%j equals %j: %s', (one, other, isEqual) => expect(equal(one, other)).toBe(isEqual))
})

// The first number is what remains, because the test adds 10 to the total and counts 10 as done.
// 596 bytes at 10 a second are 59.6 seconds, rounded down to 59. Less than a second, no speed and
// a negative rest all give "0".
test.each([
  [3700, 1, '1h, 1m'],
  [180, 1, '3m, 0s'],
  [596, 10, '59s'],
  [40 * 86_400, 1, '40d, 0h'],
  [0.5, 1, '0'],
  [100, 0, '0'],
  [-100, 1, '0'],
])('%d bytes left at %d bytes a second take %s', (left, speed, text) => {
  expect(calculateRemainingTime(left + 10, 10, speed)).toBe(text)
})

// The parts are read from the start of the text in the order hours, minutes, seconds. In "5s1h"
// the hour comes too late and is dropped, and "about 1h" matches nothing, so its parts are all
// zero.
test.each([
  ['1h30m', '1h30m0s', '01:30:00'],
  ['90s', '0h0m90s', '00:00:90'],
  ['5s1h', '0h0m5s', '00:00:05'],
  ['about 1h', '0h0m0s', '00:00:00'],
])('the duration %j is shown as %s', (text, normalized, formatted) => {
  expect([normalizeDuration(text), formatDuration(text)]).toEqual([normalized, formatted])
})

// 90,061 seconds are a day, an hour, a minute and a second. The day is folded into the hours: 24 +
// 1 = 25.
test.each([
  [0, '0h0m0s'],
  [185, '0h3m5s'],
  [90_061, '25h1m1s'],
])('%i seconds are formatted as %s', (seconds, text) => expect(formatNumberToDuration(seconds)).toBe(text))

test('a countdown begins with its first tick, stops at its target and restarts for another target', () => {
  const tick = () => act(() => void vi.advanceTimersByTime(1000))
  const { result, rerender } = renderHook(useCountdown, afterSeconds(2))
  expect(result.current).toEqual({ isFinished: false })
  tick()
  expect(result.current).toEqual({
    countdown: { day: 0, hour: 0, minute: 0, second: 1 },
    isFinished: false,
  })
  tick()
  expect(result.current).toEqual({ countdown: { day: 0, hour: 0, minute: 0, second: 0 }, isFinished: true })
  // Two seconds have passed since `date`, and the next tick makes it three. That leaves 90,060
  // seconds: 1 day, 1 hour, 1 minute and 0 seconds.
  rerender(afterSeconds(90_063))
  expect(result.current).toEqual({ isFinished: false })
  tick()
  expect(result.current.countdown).toEqual({ day: 1, hour: 1, minute: 1, second: 0 })
  rerender(null)
  expect(result.current).toEqual({ isFinished: false })
  // The tick comes at 4 seconds, half a second after the target. The countdown must then show
  // zeros, not negative parts.
  rerender(afterSeconds(3.5))
  tick()
  expect(result.current).toEqual({ countdown: { day: 0, hour: 0, minute: 0, second: 0 }, isFinished: true })
})
