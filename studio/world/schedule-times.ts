/** Reads the two RFC 5545 lines of a playtest schedule, as a calendar would. */
import { createRequire } from 'node:module'

import dayjs from 'dayjs'
import timezone from 'dayjs/plugin/timezone.js'
import utc from 'dayjs/plugin/utc.js'
import type * as rrule from 'rrule'

dayjs.extend(utc)
dayjs.extend(timezone)

// Its module for `import` is made for bundlers, and Node cannot load it.
const { RRule } = createRequire(import.meta.url)('rrule') as typeof rrule

interface ScheduleLines {
  dtstart: string
  rrule: string
}

/** When it happens next, from `now` on. Null when it is over, or nobody can say what the lines mean. */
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
  // The library reckons with the digits of local times as if they were UTC.
  const onTheClock = (time: dayjs.ConfigType) => dayjs(time).tz(zone).utc(true).toDate()
  const until = options.until && onTheClock(options.until)
  const next = new RRule({ ...options, until }).after(onTheClock(now), true)
  return next && dayjs(next).utc().tz(zone, true).toDate()
}
