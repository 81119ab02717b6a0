/** The filters and the order that the lists of several services share. */
import type { OpenCall } from './service.ts'

type Query = OpenCall['query']

export const contains = (text: string, search: string | undefined): boolean =>
  text.toLowerCase().includes((search ?? '').toLowerCase())

/** Splits a comma-separated list. Null if there is none, which means that every value is allowed. */
export const listed = (value: string | undefined): string[] | null => (value ? value.split(',') : null)

/** Whether the time lies between the query's `startTime` and `endTime`. Both are optional. */
export function isInTime(time: string, { startTime, endTime }: Query): boolean {
  const at = Date.parse(time)
  return !(startTime && at < Date.parse(startTime)) && !(endTime && at > Date.parse(endTime))
}

/** Sorts rows by a field and a direction, such as "created_at:desc". An unknown field changes nothing. */
export function sorted<T extends object>(rows: readonly T[], sortBy: string | undefined): T[] {
  const [field = '', direction] = (sortBy ?? '').split(':')
  const valueOf = (row: T) => (row as Record<string, unknown>)[field]
  const sign = direction === 'desc' ? -1 : 1
  return rows.toSorted((a, b) => {
    const [x, y] = [valueOf(a), valueOf(b)]
    if (typeof x === 'number' && typeof y === 'number') return sign * (x - y)
    return typeof x === 'string' && typeof y === 'string' ? sign * x.localeCompare(y) : 0
  })
}
