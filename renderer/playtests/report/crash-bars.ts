/** Groups the crashes of a playtest into a few bars of equal width. */
import type { QueryResult } from '../../../shared/api/query-results/records.ts'
import { dayjs } from '../../foundation/dates/dates.ts'
import type { Dayjs } from '../../foundation/dates/dates.ts'

type Rows = QueryResult['result']['values']

interface Range {
  startTime: string
  endTime: string
}

/** The interval in which the backend should count the crashes. */
export function intervalOf({ startTime, endTime }: Range): 'day' | 'hour' | 'minute' {
  const end = dayjs(endTime)
  if (end.diff(startTime, 'day') > 30) return 'day'
  return end.diff(startTime, 'hour') > 24 ? 'hour' : 'minute'
}

/** Wide windows have room for more bars. */
export function countBars(windowWidth: number | null): number {
  if (windowWidth === null || windowWidth < 1440) return 8
  return windowWidth < 1920 ? 12 : 24
}

type Unit = 'second' | 'minute' | 'hour' | 'day'

/** Null for a playtest that did not last a second. */
function chooseWidth(start: Dayjs, end: Dayjs, count: number): { width: number; unit: Unit } | null {
  const lasts = (unit: Unit) => end.diff(start, unit)
  const inUnit = (unit: Unit) => ({ width: Math.ceil(lasts(unit) / count), unit })
  if (lasts('second') < 1) return null
  if (lasts('minute') < 1) return inUnit('second')
  if (lasts('day') < 1) return inUnit('minute')
  return inUnit(lasts('day') < count ? 'hour' : 'day')
}

/**
 * Returns evenly spaced points. The last one only marks the end of the last bar, which may lie after the playtest's
 * end.
 */
export function sumInBars(rows: Rows, { startTime, endTime }: Range, count: number) {
  const start = dayjs(startTime).startOf('minute')
  const end = dayjs(endTime).startOf('minute').second(59)
  const chosen = chooseWidth(start, end, count)
  if (!chosen || !rows) return { bars: [], isInDays: false }

  const starts = [start]
  while (starts.at(-1)!.isBefore(end)) starts.push(starts.at(-1)!.add(chosen.width, chosen.unit))
  const bars = starts.map((time) => ({ time: time.toDate(), value: 0 }))
  for (const [time, crashes] of rows) {
    const at = new Date(typeof time === 'number' ? time : String(time))
    const bar = bars.findLastIndex((other) => other.time <= at)
    if (bar >= 0 && bar < bars.length - 1) bars[bar]!.value += Number(crashes)
  }
  return { bars, isInDays: chosen.unit === 'day' }
}
