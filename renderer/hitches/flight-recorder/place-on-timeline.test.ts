/*
 * Checks the pure placement functions without rendering: order and position of the hitches, marker
 * height, tick labels and description text.
 */
import { expect, test } from 'vitest'

import type { HitchListItem } from '../../../shared/api/hitches/records.ts'
import { findTicks, placeHitches } from './place-on-timeline.ts'

const started_at = '2027-01-11T08:00:00Z'

/**
 * An empty level name and no bottleneck, so by default the description has only its two fixed
 * lines.
 */
const hitch = (id: string, occurred_at: string, fields: Partial<HitchListItem> = {}) =>
  ({ id, occurred_at, min_fps: 30, duration_ms: 412, level_name: '', ...fields }) as HitchListItem

test('hitches are sorted by time and placed where they happened', () => {
  const drops = [
    hitch('after the end', '2027-01-11T11:00:00Z'),
    hitch('in the middle', '2027-01-11T08:30:00Z'),
    hitch('before the start', '2027-01-11T07:00:00Z'),
  ]
  const placesIn = (session: { started_at: string; duration_seconds: number }) =>
    placeHitches(drops, session).map((place) => [place.hitch.id, place.percent])
  // The input is out of order on purpose. 08:30 is 30 of 60 minutes, so 50 percent; times outside
  // the session are clamped to 0 and 100.
  expect(placesIn({ started_at, duration_seconds: 3600 })).toEqual([
    ['before the start', 0],
    ['in the middle', 50],
    ['after the end', 100],
  ])
  // A session of zero length must not divide by zero, so every hitch lands at 0.
  expect(placesIn({ started_at, duration_seconds: 0 }).map(([, percent]) => percent)).toEqual([0, 0, 0])
  // Without a valid start time, the timeline starts with the first hitch.
  const unreadable = { started_at: '', duration_seconds: 36_000 }
  // The first hitch, at 07:00, becomes the start of a 10-hour timeline: 08:30 is 1.5 hours in, or
  // 15 percent, and 11:00 is 4 hours in, or 40 percent.
  expect(placesIn(unreadable).map(([, percent]) => percent)).toEqual([0, 15, 40])
  expect(findTicks(unreadable)).toEqual([])
  expect(findTicks({ started_at, duration_seconds: 3600 })).toHaveLength(6)
})

// Height falls in a straight line from 48 px at 0 FPS to 14 px at 30 FPS. For 10 FPS: 14 + 34 × (1
// − 10/30) ≈ 36.7. Above 30 the factor would be negative, so it is clamped to 0.
test.each([
  [0, 48],
  [10, 36.7],
  [15, 31],
  [30, 14],
  [45, 14],
])('the marker of a hitch with %s FPS is %s px high', (min_fps, height) => {
  const [placed] = placeHitches([hitch('a', started_at, { min_fps })], { started_at, duration_seconds: 1 })
  expect(placed!.heightPx).toBeCloseTo(height, 1)
})

test('the description of a marker contains only known values', () => {
  // Built from local time parts, so the expected clock time doesn't depend on the time zone of the
  // machine.
  const at = new Date(2027, 0, 11, 9, 28, 41).toISOString()
  const describe = (fields: Partial<HitchListItem>) =>
    placeHitches([hitch('a', at, fields)], { started_at, duration_seconds: 1 })[0]!.description.split('\n')
  const [time, figures] = ['11 Jan 2027, 09:28:41 AM', 'Min FPS: 11 | Duration: 412ms']
  expect(describe({ min_fps: 11 })).toEqual([time, figures])
  expect(describe({ min_fps: 11, bottleneck: 'GPU', level_name: 'Harbour_Night' })).toEqual([
    time,
    figures,
    'Bottleneck: GPU',
    'Level: Harbour_Night',
  ])
})
