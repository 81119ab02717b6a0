import { expect, test } from 'vitest'

import { atOnce, changeTime, makeWish, onceADay } from './edit-wish.ts'

const wish = onceADay(makeWish('windows'))
const last = () => 0.999
const midnight = { timeHour: '00', timeMinute: '00', timePeriod: 'AM', delayTime: '0' }

test.each<[string, Parameters<typeof changeTime>[1], object]>([
  ['a typed hour, with a new random delay', { timeHour: '07' }, { timeHour: '7', delayTime: '10' }],
  ['an emptied field', { timeMinute: '' }, { timeMinute: '0', delayTime: '10' }],
  ['the other half of the day', { timePeriod: 'PM' }, { timePeriod: 'PM', delayTime: '10' }],
  ['an hour above 11', { timeHour: '12' }, {}],
  ['a minute above 59', { timeMinute: '60' }, {}],
  ['a negative minute', { timeMinute: '-1' }, {}],
])('%s', (_what, change, changed) => {
  expect(changeTime(wish, change, last).timeDownload).toEqual({ ...midnight, ...changed })
})

test('a time field does not add a daily time to settings without one', () => {
  expect(changeTime(atOnce(wish), { timeHour: '7' })).toEqual(makeWish('windows'))
})
