import { rm } from 'node:fs/promises'

import { sleep, systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'

const RETRIES = 3

interface Patience {
  clock?: Clock
  pauseMs?: number
}

/**
 * A file, or a folder with everything in it. Another program may hold some of it open for a moment. `rm` could try again
 * by itself, but does so at each level again: a file that is held five folders down keeps it busy for hours.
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
