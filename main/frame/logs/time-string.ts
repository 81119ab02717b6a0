import { localParts } from '../../../shared/text/local-time.ts'

/** The time as it stands in file names: 2025_03_07_14_05_09_0470. The fraction always has a fourth digit, 0. */
export function makeTimeString(at: number): string {
  const { year, month, day, hour, minute, second, ms } = localParts(at)
  return [year, month, day, hour, minute, second, `${ms}0`].join('_')
}
