import { expect, test } from 'vitest'

import { compareDurations, shortenDuration } from './play-time.ts'

test.each([
  ['0h0m0s', '0m 0s'],
  ['4m5s', '4m 5s'],
  ['1h30m0s', '1h 30m'],
  ['24h0m0s', '1d 0h'],
  ['26h5m3s', '1d 2h'],
])('the duration %s is shown as %s', (text, short) => expect(shortenDuration(text)).toBe(short))

test('durations are sorted by length, not alphabetically', () => {
  const sorted = ['99h0m0s', '100h0m0s', '2m10s', '2m9s', ''].toSorted(compareDurations)
  expect(sorted).toEqual(['', '2m9s', '2m10s', '99h0m0s', '100h0m0s'])
})
