import { expect, test } from 'vitest'

import { liveBuildLife } from './build-life.ts'

// `npm run soak` lives many more. A seed that fails there gets its place here.
const SEEDS = [22, 28, 35, 47, 3263]

test.concurrent.each(SEEDS)(
  'every file of a build is right throughout its life, whatever comes between (seed %i)',
  async (seed) => {
    const { failure, events, folder } = await liveBuildLife(seed)
    expect(failure && [failure, ...events, folder]).toBeNull()
  },
)
