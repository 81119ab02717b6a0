import { Frequency, RRule } from 'rrule'

import { dayjs } from '../../foundation/dates/dates.ts'

/** How an event repeats, in the member's local time. Fields that do not apply are undefined. */
export interface Recurrence {
  freq: Frequency
  /** Every so many days, weeks or months. */
  interval: number
  /** Monday is 0. */
  byweekday?: number[] | undefined
  /** Which of these weekdays in a month: 1 for the first, -1 for the last. */
  bysetpos?: number | undefined
  bymonthday?: number | undefined
  count?: number | undefined
  /** Midnight at the start of the last day. */
  until?: Date | undefined
}

/** A rule from the backend may have several values where the form offers one. */
export type ReadRecurrence = Pick<
  RRule['options'],
  'freq' | 'interval' | 'byweekday' | 'bysetpos' | 'bymonthday' | 'count' | 'until'
>

/** A schedule in the format of RFC 5545. */
export interface ScheduleLines {
  dtstart: string
  rrule: string
}

const ONCE: Recurrence = { freq: Frequency.DAILY, count: 1, interval: 1 }

/** A single event is stored as a rule too: daily, once. */
export const isOnce = ({ freq, count, interval }: ReadRecurrence): boolean =>
  freq === ONCE.freq && count === ONCE.count && interval === ONCE.interval

/** The start includes the member's time zone, so "Monday at six" stays that in other zones and in summer time. */
export function writeSchedule(start: Date, rule: Recurrence = ONCE): ScheduleLines {
  const tzid = Intl.DateTimeFormat().resolvedOptions().timeZone
  // A series that ends on a Friday includes that Friday.
  const until = rule.until && endOfDay(rule.until)
  return {
    dtstart: RRule.optionsToString({ dtstart: onTheClock(start), tzid }),
    rrule: RRule.optionsToString({ ...rule, until }),
  }
}

/** Null if the lines are invalid. `until` is the last day in the schedule's own time zone, wherever the member is. */
export function readSchedule({ dtstart, rrule }: ScheduleLines): ReadRecurrence | null {
  try {
    const { options } = RRule.fromString(`${dtstart}\n${rrule}`)
    const { until, tzid } = options
    return { ...options, until: until && tzid ? inZone(until, tzid) : until }
  } catch {
    return null
  }
}

/** Returns a local date that shows the same clock time as `timeZone` does at that moment. */
const inZone = (time: Date, timeZone: string): Date => new Date(time.toLocaleString('sv', { timeZone }))

/** False if the rule ends before its first event. */
export function hasAnyTime(start: Date, rule: Recurrence): boolean {
  const [dtstart, until] = [onTheClock(start), rule.until && onTheClock(endOfDay(rule.until))]
  return new RRule({ ...rule, dtstart, until }).after(dtstart, true) !== null
}

const endOfDay = (day: Date): Date => dayjs(day).endOf('day').toDate()

/** Converts local time for the library, which expects the clock time as if it were UTC. */
export function onTheClock(time: Date): Date {
  const local = dayjs(time)
  return local.add(local.utcOffset(), 'minute').toDate()
}
