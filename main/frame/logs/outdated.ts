/** What the start does in the log folder. */
import { existsSync } from 'node:fs'
import { lstat, readdir, rm, rmdir } from 'node:fs/promises'
import path from 'node:path'

/** Midnight two calendar months ago. A day which that month lacks rolls on: 30 April gives 2 March. */
export function findCutOff(now: number): number {
  const today = new Date(now)
  return new Date(today.getFullYear(), today.getMonth() - 2, today.getDate()).getTime()
}

async function purge(folder: string, cutOff: number): Promise<void> {
  for (const entry of await readdir(folder, { withFileTypes: true })) {
    const place = path.join(folder, entry.name)
    if (entry.isDirectory()) {
      const isEmpty = (await readdir(place)).length === 0
      // One that this purge empties may still be in use; it goes at the next start.
      await (isEmpty ? rmdir(place) : purge(place, cutOff))
    } else if (entry.name.includes('.old') || (await lstat(place)).mtimeMs < cutOff) {
      await rm(place)
    }
  }
}

export async function removeOutdatedLogFiles(folder: string, now: number): Promise<void> {
  try {
    if (existsSync(folder)) await purge(folder, findCutOff(now))
  } catch (thrown) {
    console.error('Error removing outdated log files and empty directories:', thrown)
  }
}

/** The page's first entries about the member's clicks make this file. */
export const checkFirstLaunch = (logFolder: string): boolean =>
  !existsSync(path.join(logFolder, 'user-tracker.log'))
