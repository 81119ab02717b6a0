import { Frequency, RRule } from 'rrule'

import { dayjs } from '../../foundation/dates/dates.ts'

/** How something repeats, in the member's local days. What does not apply is left out. */
export interface Recurrence {
  freq: Frequency
  /** Every so many days, weeks or months. */
  interval: number
  /** Monday is 0. */
  byweekday?: number[] | undefined
  /** Which of the weekdays in a month; the last one is -1. */
  bysetpos?: number | undefined
  bymonthday?: number | undefined
  count?: number | undefined
  /** The last day, from its midnight. */
  until?: Date | undefined
}

/** A rule as the backend keeps it may name several days where the form offers one. */
export type ReadRecurrence = Pick<
  RRule['options'],
  'freq' | 'interval' | 'byweekday' | 'bysetpos' | 'bymonthday' | 'count' | 'until'
>

/** The two lines of RFC 5545 in which a schedule travels. */
export interface ScheduleLines {
  dtstart: string
  rrule: string
}

const ONCE: Recurrence = { freq: Frequency.DAILY, count: 1, interval: 1 }

/** What happens once is a rule too: one day, one time. */
export const isOnce = ({ freq, count, interval }: ReadRecurrence): boolean =>
  freq === ONCE.freq && count === ONCE.count && interval === ONCE.interval

/**
 * The start names the member's time zone. So "Monday at six" stays just that, wherever it is Sunday then, and through
 * summer time too.
 */
export function writeSchedule(start: Date, rule: Recurrence = ONCE): ScheduleLines {
  const tzid = Intl.DateTimeFormat().resolvedOptions().timeZone
  // Somebody who ends a series on a Friday still expects that Friday.
  const until = rule.until && endOfDay(rule.until)
  return {
    dtstart: RRule.optionsToString({ dtstart: onTheClock(start), tzid }),
    rrule: RRule.optionsToString({ ...rule, until }),
  }
}

/** Null when nobody can say what the lines mean. A series ends on its last day there, wherever the member is. */
export function readSchedule({ dtstart, rrule }: ScheduleLines): ReadRecurrence | null {
  try {
    const { options } = RRule.fromString(`${dtstart}\n${rrule}`)
    const { until, tzid } = options
    return { ...options, until: until && tzid ? inZone(until, tzid) : until }
  } catch {
    return null
  }
}

/** What the clocks of that zone show, as a time here. */
const inZone = (time: Date, timeZone: string): Date => new Date(time.toLocaleString('sv', { timeZone }))

/** Whether it happens at all, from that time on. */
export function hasAnyTime(start: Date, rule: Recurrence): boolean {
  const [dtstart, until] = [onTheClock(start), rule.until && onTheClock(endOfDay(rule.until))]
  return new RRule({ ...rule, dtstart, until }).after(dtstart, true) !== null
}

const endOfDay = (day: Date): Date => dayjs(day).endOf('day').toDate()

/** The library reads the digits of a local time as if they were UTC. */
export function onTheClock(time: Date): Date {
  const local = dayjs(time)
  return local.add(local.utcOffset(), 'minute').toDate()
}
