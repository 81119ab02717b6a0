import { localParts } from '../../../shared/text/local-time.ts'

/** The time as used in file names, such as 2025_03_07_14_05_09_0470. The milliseconds are always followed by a 0. */
export function makeTimeString(at: number): string {
  const { year, month, day, hour, minute, second, ms } = localParts(at)
  return [year, month, day, hour, minute, second, `${ms}0`].join('_')
}
