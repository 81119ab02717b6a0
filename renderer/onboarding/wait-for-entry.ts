import { waitAtMost } from '../../shared/core/clock.ts'

const LONGEST_WAIT_MS = 5000

/** Waits for an entry of the journal, but not through all its retries while the studio is down. */
export const waitForEntry = (entry: Promise<unknown>): Promise<unknown> => waitAtMost(LONGEST_WAIT_MS, entry)
