/*
 * Checks how a filled-in plan is judged by `findErrors` and turned into a schedule by
 * `toSchedule`. Most cases start from one valid plan, for Monday 22 March 2027 from 10:00 to
 * 12:30, and replace just the fields they are about. The calendar matters: the tests rely on which
 * weekday a date falls on and on the night when summer time begins in Berlin.
 */
import { Frequency } from 'rrule'
import { expect, test, vi } from 'vitest'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { emptyPlan, findErrors, toSchedule } from './schedule.ts'
import type { PlaytestPlan } from './schedule.ts'

const END_TOO_EARLY =
  'The playtest end time cannot be less than the start time. Please adjust the value accordingly.'

/**
 * Months count from 0, so 2 is March. The 22nd is a Monday, the 27th a Saturday and the 28th a
 * Sunday.
 */
const day = (date: number) => new Date(2027, 2, date)
/**
 * The day is deliberately far from that of the plan: a result that used it would be wrong.
 */
const at = (hour: number, minute = 0) => new Date(2000, 0, 1, hour, minute)

/**
 * Starting on the 22nd this daily series has one day; starting on the 23rd it has none.
 */
const untilMonday = { isRepeated: true, rule: { freq: Frequency.DAILY, interval: 1, until: day(22) } }

const plan: PlaytestPlan = {
  ...emptyPlan,
  channelName: 'Fair',
  startDate: day(22),
  endDate: day(22),
  startTime: at(10),
  endTime: at(12, 30),
}
/**
 * The cast is enough because `toSchedule` reads no more than `id` and `public` from the channel.
 */
const source = { id: 'nightly', public: false } as ChannelDetail

// Each row gives a name, the fields that replace those of the valid plan, and the complete set of
// expected errors. In the monthly row the first matching day after 22 March is 1 April, which lies
// past the end on 31 March.
test.each<[string, Partial<PlaytestPlan>, Record<string, string>]>([
  ['valid values', {}, {}],
  ['an end before the start', { endTime: at(9) }, { endTime: END_TOO_EARLY }],
  ['an end at the same time', { endTime: at(10) }, { endTime: END_TOO_EARLY }],
  ['a start that was moved past the end', { startDate: day(23) }, { endTime: END_TOO_EARLY }],
  ['a series that ends on its first day', untilMonday, {}],
  [
    'a series that ends before it starts',
    { ...untilMonday, startDate: day(23), endDate: day(23) },
    { rule: 'The series ends before the first playtest starts.' },
  ],
  [
    'a series without a single day',
    {
      isRepeated: true,
      rule: { freq: Frequency.MONTHLY, interval: 1, bymonthday: 1, until: day(31) },
    },
    { rule: 'The series ends before the first playtest starts.' },
  ],
  ['an end after midnight', { endDate: day(23), endTime: at(9) }, {}],
  ['a snapshot 1.5 hours before', { snapshotHours: '1.5' }, {}],
  ['a blank name', { channelName: '  ' }, { channelName: 'Channel name cannot be empty' }],
  ['no snapshot time', { snapshotHours: '' }, { snapshotHours: 'Minimum Channel snapshot time is 1 hour' }],
])('the errors of a plan with %s', (_, part, errors) => {
  expect(findErrors({ ...plan, ...part }, { isTried: true })).toEqual(errors)
})

test('missing fields are errors only after the member has tried to create the playtest', () => {
  // The snapshot time is prefilled with "1", so even an empty plan has no error there.
  expect(findErrors(emptyPlan)).toEqual({})
  expect(findErrors(emptyPlan, { isTried: true })).toMatchObject({ startDate: 'Start date cannot be empty' })
  // Five is the number of required fields, which shows that no other error is mixed in.
  expect(Object.keys(findErrors(emptyPlan, { isTried: true }))).toHaveLength(5)
})

test('a plan becomes a schedule for one playtest or for a series', () => {
  // 2 hours are 7200 seconds, and 10:00 to 12:30 is 9000 seconds.
  const once = toSchedule({ ...plan, snapshotHours: '2' }, source)
  expect(once).toMatchObject({
    name: 'Fair',
    public: false,
    channel_id: 'nightly',
    build_snapshot_delta_seconds: 7200,
    playtest_duration_seconds: 9000,
  })
  expect(once).not.toHaveProperty('description')
  // The pattern allows a parameter such as a time zone before the colon and a closing Z, but fixes
  // the clock time.
  expect(once.dtstart).toMatch(/^DTSTART\S*:20270322T100000Z?$/)
  expect(once.rrule).toContain('COUNT=1')
  const rule = { freq: Frequency.WEEKLY, interval: 1, byweekday: [0] }
  expect(toSchedule({ ...plan, rule, isRepeated: true }, source).rrule).toContain('BYDAY=MO')
  // A rule left over in the plan must not make a series once `isRepeated` is false.
  expect(toSchedule({ ...plan, rule, isRepeated: false }, source).rrule).toContain('COUNT=1')
})

test.each([
  ['a series', true, 6],
  ['a single playtest', false, 5],
])('in the night when summer time begins, %s has the right length', (_, isRepeated, hours) => {
  // Has to come before the dates of `night` are built. Those replace all four dates of `plan`,
  // which were made in the zone of the machine.
  vi.stubEnv('TZ', 'Europe/Berlin')
  const rule = { freq: Frequency.WEEKLY, interval: 1, byweekday: [5] }
  // 22:00 to 04:00 is 6 hours by the clock, but 5 hours pass, because the clocks skip one.
  const night = { startDate: day(27), endDate: day(28), startTime: at(22), endTime: at(4) }
  const schedule = toSchedule({ ...plan, ...night, isRepeated, rule }, source)
  // Restored before the assertion, so that a failing one does not leave the zone to later tests.
  vi.unstubAllEnvs()
  expect(schedule.playtest_duration_seconds).toBe(hours * 3600)
})

// A single weekday follows the new start, so Monday becomes Sunday. Two weekdays are the member's
// own selection and stay.
test.each([
  [[0], 'BYDAY=SU'],
  [[0, 4], 'BYDAY=MO,FR'],
])(
  'when the start of playtests on the weekdays %j moves to a Sunday, their rule is %s',
  (byweekday, expected) => {
    const rule = { freq: Frequency.WEEKLY, interval: 1, byweekday }
    const moved = { ...plan, startDate: day(28), endDate: day(28), rule, isRepeated: true }
    // The `$` makes sure that no further weekday follows the expected ones.
    expect(toSchedule(moved, source).rrule).toMatch(new RegExp(`${expected}$`))
  },
)
