import { dayjs } from '../../../foundation/dates/dates.ts'
import type { DateInput } from '../../../foundation/dates/dates.ts'

/** Converts a range for the backend: ISO texts, up to the last millisecond of the last day. */
export function getStringDateRange(range?: { start: DateInput; end: DateInput } | null) {
  if (!range) return { startTime: '', endTime: '' }
  return {
    startTime: dayjs(range.start).toISOString(),
    endTime: dayjs(range.end).endOf('day').toISOString(),
  }
}
