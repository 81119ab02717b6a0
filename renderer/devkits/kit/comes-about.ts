import { sleep } from '../../../shared/core/clock.ts'

const LOOKS = 4
const PAUSE_MS = 1500

/** Waits until a devkit has done what its tool was told. Returns false if it has not after some seconds. */
export async function comesAbout(look: () => Promise<boolean>): Promise<boolean> {
  for (let left = LOOKS; left > 0; left--) {
    if (await look()) return true
    if (left > 1) await sleep(PAUSE_MS)
  }
  return false
}
