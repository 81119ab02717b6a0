import { sleep } from '../../../shared/core/clock.ts'

const LOOKS = 4
const PAUSE_MS = 1500

/** Waits until a devkit has carried out a command. Returns false if that takes more than a few seconds. */
export async function waitUntil(look: () => Promise<boolean>): Promise<boolean> {
  for (let left = LOOKS; left > 0; left--) {
    if (await look()) return true
    if (left > 1) await sleep(PAUSE_MS)
  }
  return false
}
