import { sleep } from '../../../shared/core/clock.ts'

const LOOKS = 4
const PAUSE_MS = 1500

/** Devkits take a moment to do what their tools have told them. Gives whether it is done in the end. */
export async function comesAbout(look: () => Promise<boolean>): Promise<boolean> {
  for (let left = LOOKS; left > 0; left--) {
    if (await look()) return true
    if (left > 1) await sleep(PAUSE_MS)
  }
  return false
}
