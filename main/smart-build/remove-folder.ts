import { rm } from 'node:fs/promises'

import { sleep } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'

const RETRIES = 3
const RETRY_PAUSE_MS = 3000

/** A file or a folder with everything in it. Another program may hold some of it open for a moment. */
export async function removeWithRetries(place: string, clock: Clock): Promise<void> {
  for (let retriesLeft = RETRIES; ; retriesLeft--) {
    try {
      return await rm(place, { recursive: true, force: true })
    } catch (error) {
      if (retriesLeft === 0) throw error
      await sleep(RETRY_PAUSE_MS, clock)
    }
  }
}
