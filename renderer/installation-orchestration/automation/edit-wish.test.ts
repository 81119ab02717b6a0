import { expect, test } from 'vitest'

import { atOnce, changeTime, makeWish, onceADay } from './edit-wish.ts'

const wish = onceADay(makeWish('windows'))
const last = () => 0.999
const midnight = { timeHour: '00', timeMinute: '00', timePeriod: 'AM', delayTime: '0' }

test.each<[string, Parameters<typeof changeTime>[1], object]>([
  ['a typed hour, with a delay of its own', { timeHour: '07' }, { timeHour: '7', delayTime: '10' }],
  ['an emptied field', { timeMinute: '' }, { timeMinute: '0', delayTime: '10' }],
  ['the other half of the day', { timePeriod: 'PM' }, { timePeriod: 'PM', delayTime: '10' }],
  ['an hour that this clock does not have', { timeHour: '12' }, {}],
  ['a minute that no clock has', { timeMinute: '60' }, {}],
  ['a negative one', { timeMinute: '-1' }, {}],
])('%s', (_what, change, changed) => {
  expect(changeTime(wish, change, last).timeDownload).toEqual({ ...midnight, ...changed })
})

test('settings without a daily time get none from a time field', () => {
  expect(changeTime(atOnce(wish), { timeHour: '7' })).toEqual(makeWish('windows'))
})
