import { expect, test } from 'vitest'

import { sortInTurns } from './turns.ts'

test('sortInTurns returns the same order as toSorted', async () => {
  for (const count of [0, 1, 10_000, 25_001, 40_000]) {
    const names = Array.from({ length: count }, (_, at) => `${(at * 7919) % 10_007}/Ä${at % 3}.bin`)
    expect(await sortInTurns(names)).toEqual(names.toSorted())
  }
})
