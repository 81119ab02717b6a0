import { Enum } from '../core/enum.ts'
import type { NameOf } from '../core/enum.ts'

export const BYTE_UNITS = Enum('Bytes', 'KB', 'MB', 'GB')
export type ByteUnit = NameOf<typeof BYTE_UNITS>

const RISING_UNITS = Object.values(BYTE_UNITS)
const BYTES_PER_UNIT: Record<string, number> = { KB: 1024, MB: 1024 ** 2, GB: 1024 ** 3, TB: 1024 ** 4 }

/** Rounds without trailing zeros. */
const roundTo = (value: number, decimals: number) => Number(value.toFixed(Math.max(0, decimals)))

/** Only converts to the same or a larger unit. Returns 0 for a smaller one. */
export function convertMemory(value: number, from: ByteUnit, to: ByteUnit, decimals = 2): number {
  const distance = RISING_UNITS.indexOf(to) - RISING_UNITS.indexOf(from)
  if (value === 0 || distance < 0) return 0
  return roundTo(value / 1024 ** distance, decimals)
}

export interface ConvertedBytes {
  convertedByte: number
  convertedUnit: ByteUnit | undefined
  bytes: number
  kiloBytes: number
  megaBytes: number
  gigaBytes: number
}

export function convertBytes({
  bytes,
  decimals = 2,
  currentUnit = 'Bytes',
}: {
  bytes: number
  decimals?: number
  currentUnit?: ByteUnit
}): ConvertedBytes {
  if (bytes === 0) {
    return { convertedByte: 0, convertedUnit: 'Bytes', bytes: 0, kiloBytes: 0, megaBytes: 0, gigaBytes: 0 }
  }
  const power = Math.floor(Math.log(bytes) / Math.log(1024))
  const inUnit = (unit: ByteUnit) => convertMemory(bytes, currentUnit, unit, decimals)
  return {
    convertedByte: roundTo(bytes / 1024 ** power, decimals),
    convertedUnit: power < 0 ? undefined : RISING_UNITS[RISING_UNITS.indexOf(currentUnit) + power],
    bytes: inUnit('Bytes'),
    kiloBytes: inUnit('KB'),
    megaBytes: inUnit('MB'),
    gigaBytes: inUnit('GB'),
  }
}

/** Uses the largest unit from KB to TB in which the number is at least 1. */
export function formatKiloBytes(kilobytes: number, decimals = 2): string {
  const units = ['KB', 'MB', 'GB', 'TB']
  let value = kilobytes
  let at = 0
  while (Math.abs(value) >= 1024 && at < units.length - 1) {
    value /= 1024
    at += 1
  }
  return `${roundTo(value, decimals)} ${units[at]}`
}

export function getBytesFormattedValue(bytes: number): { formattedBytes: number; unit: string } {
  const [value, unit] = formatKiloBytes(bytes / 1024, 6).split(' ')
  return { formattedBytes: Number(value), unit: unit! }
}

export function convertUnitIntoBytes(value: number, unit: string): number {
  const factor = BYTES_PER_UNIT[unit.toUpperCase()]
  if (factor === undefined) throw new Error(`Unsupported unit: ${unit}`)
  return Math.round(value * factor)
}

/** Formats a size, such as `0 B`, `1.5 KB` or `3 GB`. */
export const formatBytes = (bytes: number): string =>
  Math.abs(bytes) < 1024 ? `${roundTo(bytes, 0)} B` : formatKiloBytes(bytes / 1024)
