import { rm } from 'node:fs/promises'

import { sleep, systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'

const RETRIES = 3

interface Patience {
  clock?: Clock
  pauseMs?: number
}

/**
 * Removes a file, or a folder with everything in it. It retries because another program may hold some of it open for a
 * moment. The retries of `rm` itself are no use: it repeats them on each level, so a file held open five folders down
 * would keep it busy for hours.
 */
export async function removePatiently(
  place: string,
  { clock = systemClock, pauseMs = 3000 }: Patience = {},
): Promise<void> {
  for (let retriesLeft = RETRIES; ; retriesLeft--) {
    try {
      return await rm(place, { recursive: true, force: true })
    } catch (error) {
      if (retriesLeft === 0) throw error
      await sleep(pauseMs, clock)
    }
  }
}
