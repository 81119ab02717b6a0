/** Calculates the next time of a playtest schedule, which consists of two RFC 5545 lines. */
import { createRequire } from 'node:module'

import dayjs from 'dayjs'
import timezone from 'dayjs/plugin/timezone.js'
import utc from 'dayjs/plugin/utc.js'
import type * as rrule from 'rrule'

dayjs.extend(utc)
dayjs.extend(timezone)

// Loads the package's CommonJS version, because Node cannot load its ES module.
const { RRule } = createRequire(import.meta.url)('rrule') as typeof rrule

interface ScheduleLines {
  dtstart: string
  rrule: string
}

/** The next time from `now` on. Null if the schedule is over or its lines are invalid. */
export function findNextTime(lines: ScheduleLines, now: number): Date | null {
  try {
    return reckonNextTime(lines, now)
  } catch {
    return null
  }
}

function reckonNextTime({ dtstart, rrule }: ScheduleLines, now: number): Date | null {
  const { tzid, ...options } = RRule.parseString(`${dtstart}\n${rrule}`)
  if (!options.dtstart) return null
  const zone = tzid ?? 'UTC'
  // The library treats local times as if they were UTC.
  const onTheClock = (time: dayjs.ConfigType) => dayjs(time).tz(zone).utc(true).toDate()
  const until = options.until && onTheClock(options.until)
  const next = new RRule({ ...options, until }).after(onTheClock(now), true)
  return next && dayjs(next).utc().tz(zone, true).toDate()
}
