import { expect, test } from 'vitest'

import type { PlaytestReport } from '../../../shared/api/channels/records.ts'
import { formatDate } from '../../foundation/dates/dates.ts'
import { countBars, intervalOf, sumInBars } from './crash-bars.ts'
import { addUp } from './figures.ts'

type Numbers = [sessions: number, crashes: number, topCrashes?: number]

const reportOf = ([session_count, crash_count, top_issue_crash_count = 0]: Numbers, index: number) =>
  ({
    session_count,
    crash_count,
    feedback_count: 1,
    top_issue_id: `issue ${index}`,
    top_issue_crash_count,
  }) as PlaytestReport

test.each<[Numbers[], number, string | null]>([
  [[], 0, null],
  [
    [
      [40, 3, 3],
      [10, 2, 1],
    ],
    90,
    'issue 0',
  ],
  [[[3, 1]], 67, 'issue 0'],
  [[[0, 2]], 0, 'issue 0'],
  [[[2, 5]], -150, 'issue 0'],
  [
    [
      [20, 7, 7],
      [20, 7, 7],
      [20, 1, 1],
    ],
    75,
    'issue 1',
  ],
])('reports of %j are %i %% stable, and %s is the top crash', (reports, stabilityRate, issue) => {
  const { top, bugs, ...figures } = addUp(reports.map(reportOf))
  expect(figures.stabilityRate).toBe(stabilityRate)
  expect(bugs).toBe(reports.length)
  expect(top?.top_issue_id ?? null).toBe(issue)
})

// These are local times.
test.each<[string, string, string, string, 'day' | 'hour' | 'minute']>([
  [
    '2027-01-11T10:00:20',
    '2027-01-11T12:30:40',
    'HH:mm',
    '10:00 10:19 10:38 10:57 11:16 11:35 11:54 12:13 12:32',
    'minute',
  ],
  ['2027-01-11T10:00:05', '2027-01-11T10:00:05', 'ss', '00 08 16 24 32 40 48 56 04', 'minute'],
  ['2027-01-01T00:00', '2027-01-02T01:00', 'HH', '00 04 08 12 16 20 00 04', 'hour'],
  ['2027-01-01T00:00', '2027-01-11T00:00', 'D', '1 3 5 7 9 11 13', 'hour'],
  ['2027-01-01T00:00', '2027-02-10T00:00', 'D', '1 6 11 16 21 26 31 5 10 15', 'day'],
  ['2027-01-11T10:00', '2027-01-11T09:00', 'HH', '', 'minute'],
])('a playtest from %s to %s has the right bars', (startTime, endTime, pattern, expected, interval) => {
  const { bars } = sumInBars([], { startTime, endTime }, 8)
  expect(bars.map(({ time }) => formatDate(time, pattern)).join(' ')).toBe(expected)
  expect(intervalOf({ startTime, endTime })).toBe(interval)
})

test('wide windows have more bars, and the last bar may cover a single minute', () => {
  const range = { startTime: '2027-01-01T00:00', endTime: '2027-01-11T00:00' }
  expect([null, 1439, 1440, 1920].map(countBars)).toEqual([8, 8, 12, 24])
  // 25 bars, and the point that marks the end of the last one
  expect(sumInBars([], range, 24)).toMatchObject({ bars: { length: 26 }, isInDays: false })
})

test('each crash is counted in the bar of its time', () => {
  const range = { startTime: '2027-01-11T10:00', endTime: '2027-01-11T10:07' }
  const rows = ['09:59', '10:00', '10:00', '10:06', '10:07', '10:08'].map((time) => [
    new Date(`2027-01-11T${time}`).toISOString(),
    2,
  ])
  expect(sumInBars(rows, range, 8).bars.map(({ value }) => value)).toEqual([4, 0, 0, 0, 0, 0, 2, 2, 0])
  expect(sumInBars(null, range, 8).bars).toEqual([])
})
