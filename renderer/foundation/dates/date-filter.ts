import { literal, number, oneOf, record, union } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import { dayjs } from './dayjs.ts'

/** Both ends in milliseconds since the epoch. */
export const DateFilterCustomCodec = record(
  { t: literal('custom'), startDate: number, endDate: number },
  'DateFilterCustom',
)
export const DateFilterCodec = union(
  record({ t: oneOf('today', '7days', '14days', '30days', '90days') }, 'DateFilterPreset'),
  DateFilterCustomCodec,
)
export type DateFilterCustom = TypeOf<typeof DateFilterCustomCodec>
export type SavedDateFilter = TypeOf<typeof DateFilterCodec>

const builtIns = {
  today: { t: 'today' },
  range7days: { t: '7days' },
  range14days: { t: '14days' },
  range30days: { t: '30days' },
  range90days: { t: '90days' },
} as const satisfies Record<string, SavedDateFilter>

const daysOfRanges = new Map<string, number>([
  ['7days', 7],
  ['14days', 14],
  ['30days', 30],
  ['90days', 90],
])

const isCustom = (filter: SavedDateFilter): filter is DateFilterCustom => filter.t === 'custom'

function equal(one: SavedDateFilter, other: SavedDateFilter): boolean {
  if (isCustom(one) && isCustom(other)) {
    return one.startDate === other.startDate && one.endDate === other.endDate
  }
  return one.t === other.t
}

/** A range of days begins at the current time of day. Only "today" covers a whole day. */
function toStartAndEndTime(filter: SavedDateFilter): { startTime: Date; endTime: Date } {
  if (isCustom(filter)) return { startTime: new Date(filter.startDate), endTime: new Date(filter.endDate) }
  const now = dayjs()
  const days = daysOfRanges.get(filter.t)
  if (days) return { startTime: now.subtract(days, 'day').toDate(), endTime: now.toDate() }
  return { startTime: now.startOf('day').toDate(), endTime: now.endOf('day').toDate() }
}

export const DateFilterHelper = { builtIns, isCustom, equal, toStartAndEndTime }
