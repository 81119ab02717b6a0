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
  ['the oldest comes first', [banner('b', 1), banner('a', 2)], [], 'a,b'],
  ['after three days it has been read', [banner('a', 3)], [], ''],
  ['a withdrawn one goes', [banner('a', 0, false), banner('a', 1), banner('b', 1)], [], 'b'],
  ['a live event withdraws it too', [banner('a', 1)], [banner('a', 0, false)], ''],
  ['and another brings it back', [banner('a', 1, false)], [banner('a', 0)], 'a'],
  ['a closed one stays closed', [banner('closed', 1)], [banner('closed', 0), banner('b', 0)], 'b'],
])('%s', (_, known, newest, expected) => {
  const shown = chooseBanners(known, newest, ['closed'])
  expect(shown.map(({ banner_id }) => banner_id).join()).toBe(expected)
})
