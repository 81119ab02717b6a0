import { expect, test } from 'vitest'

import { liveBuildLife } from './build-life.ts'

// `npm run soak` runs many more. Add the seeds that fail there.
const SEEDS = [22, 28, 35, 47, 3263]

test.concurrent.each(SEEDS)(
  'every file of a build is right throughout its life, despite random interruptions (seed %i)',
  async (seed) => {
    const { failure, events, folder } = await liveBuildLife(seed)
    expect(failure && [failure, ...events, folder]).toBeNull()
  },
)
