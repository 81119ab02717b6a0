import { expect, test } from 'vitest'

import { dayjs } from '../foundation/dates/dates.ts'
import { chooseBanners } from './choose-banners.ts'

const banner = (banner_id: string, daysAgo: number, is_active = true) => ({
  banner_id,
  is_active,
  created_at: dayjs().subtract(daysAgo, 'day').toISOString(),
  message_type: 'info',
  metadata: null,
})

test.each([
  ['the oldest banner comes first', [banner('b', 1), banner('a', 2)], [], 'a,b'],
  ['banners expire after three days', [banner('a', 3)], [], ''],
  ['a withdrawn banner disappears', [banner('a', 0, false), banner('a', 1), banner('b', 1)], [], 'b'],
  ['a live event can withdraw a banner', [banner('a', 1)], [banner('a', 0, false)], ''],
  ['a live event can show a withdrawn banner again', [banner('a', 1, false)], [banner('a', 0)], 'a'],
  ['a closed banner stays closed', [banner('closed', 1)], [banner('closed', 0), banner('b', 0)], 'b'],
])('%s', (_, known, newest, expected) => {
  const shown = chooseBanners(known, newest, ['closed'])
  expect(shown.map(({ banner_id }) => banner_id).join()).toBe(expected)
})
