/** Durations in the format of the backend, such as "3h25m4s". */
import { normalizeDuration } from '../../foundation/dates/dates.ts'

const sumOf = (text: string, unit: string): number =>
  [...text.matchAll(new RegExp(`(\\d+)${unit}`, 'g'))].reduce((sum, [, count]) => sum + Number(count), 0)

/** Returns the two largest units: "1d 2h", "1h 30m" or "4m 5s". */
export function shortenDuration(text: string): string {
  const [hours, minutes, seconds] = [sumOf(text, 'h'), sumOf(text, 'm'), sumOf(text, 's')]
  if (hours >= 24) return `${Math.floor(hours / 24)}d ${hours % 24}h`
  if (hours > 0) return `${hours}h ${minutes}m`
  return `${minutes}m ${seconds}s`
}

/** Compares hours, then minutes, then seconds. */
export function compareDurations(one: string, other: string): number {
  const partsOf = (text: string) => normalizeDuration(text).match(/\d+/g)!.map(Number)
  const others = partsOf(other)
  return partsOf(one).reduce((order, part, at) => order || part - others[at]!, 0)
}
