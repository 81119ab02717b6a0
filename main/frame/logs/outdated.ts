/** Removes outdated logs. */
import { existsSync } from 'node:fs'
import { lstat, readdir, rm, rmdir } from 'node:fs/promises'
import path from 'node:path'

import { DAY_MS, repeat } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'

/** Midnight two calendar months ago. If that month lacks the day, the date rolls over: 30 April gives 2 March. */
export function findCutOff(now: number): number {
  const today = new Date(now)
  return new Date(today.getFullYear(), today.getMonth() - 2, today.getDate()).getTime()
}

interface CutOffs {
  cutOff: number
  /** For ".old" files, whose log continues in a new file. */
  cutOffOfOld: number
}

async function purge(folder: string, cutOffs: CutOffs): Promise<void> {
  for (const entry of await readdir(folder, { withFileTypes: true })) {
    const place = path.join(folder, entry.name)
    if (entry.isDirectory()) {
      const isEmpty = (await readdir(place)).length === 0
      // A folder that becomes empty here may still be in use, so it is removed the next time.
      await (isEmpty ? rmdir(place) : purge(place, cutOffs))
    } else {
      const { mtimeMs } = await lstat(place)
      if (mtimeMs < (entry.name.includes('.old') ? cutOffs.cutOffOfOld : cutOffs.cutOff)) await rm(place)
    }
  }
}

export async function removeOutdatedLogFiles(
  folder: string,
  now: number,
  cutOffOfOld = Infinity,
): Promise<void> {
  try {
    if (existsSync(folder)) await purge(folder, { cutOff: findCutOff(now), cutOffOfOld })
  } catch (thrown) {
    console.error('Error removing outdated log files and empty directories:', thrown)
  }
}

/** Removes outdated logs at the start and, since a hub may run for weeks, once a day. */
export function keepLogsShort(folder: string, clock: Clock): Unsubscribe {
  void removeOutdatedLogFiles(folder, clock.now())
  // Keeps the ".old" files of the last day, since support may ask for them.
  const clear = (now: number) => removeOutdatedLogFiles(folder, now, now - DAY_MS)
  return repeat(clock, DAY_MS, () => clear(clock.now()))
}

/** The page creates this file when it logs the member's first clicks. */
export const checkFirstLaunch = (logFolder: string): boolean =>
  !existsSync(path.join(logFolder, 'user-tracker.log'))
