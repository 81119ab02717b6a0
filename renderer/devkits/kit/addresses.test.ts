import { expect, test } from 'vitest'

import { compareAddresses } from './addresses.ts'

test('addresses are sorted by number, followed by names', () => {
  const addresses = ['10.0.0.12', 'lab.local', '10.0.0.3', '9.1.1.1', 'desk.local', '10.0.0.100']
  expect(addresses.toSorted(compareAddresses)).toEqual([
    '9.1.1.1',
    '10.0.0.3',
    '10.0.0.12',
    '10.0.0.100',
    'desk.local',
    'lab.local',
  ])
})
