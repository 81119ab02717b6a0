import { dayjs } from './dayjs.ts'
import type { DateInput, Dayjs } from './dayjs.ts'
import { RFC3339_DATE_FORMAT } from './patterns.ts'

export const addDay = (date: Dayjs, days: number): Dayjs => date.add(days, 'day')
export const subtractDay = (date: Dayjs, days: number): Dayjs => date.subtract(days, 'day')

/** Whole days from the date to now, negative for a date to come. */
export const calculateDaysDifference = (date: DateInput): number => dayjs().diff(date, 'day')

export const isTimeBeyondCurrentTime = (date: DateInput): boolean => dayjs(date).isAfter(dayjs())

export function getStartEndCurrentMonth(): { startTime: string; endTime: string } {
  const now = dayjs()
  return {
    startTime: now.startOf('month').format(RFC3339_DATE_FORMAT),
    endTime: now.endOf('month').format(RFC3339_DATE_FORMAT),
  }
}

/** From the start of today until now, as ISO texts in UTC. */
export function getTodayTime(): { from: string; to: string } {
  const now = dayjs()
  return { from: now.startOf('day').toISOString(), to: now.toISOString() }
}

/** Fixed when the page starts, so that lists which are fetched by it stay the same ones. */
export const DATE_90_DAYS_AGO: Dayjs = dayjs().subtract(90, 'day')
