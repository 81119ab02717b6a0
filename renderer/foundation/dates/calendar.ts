import { dayjs } from './dayjs.ts'
import type { DateInput } from './dayjs.ts'

/** Whole days from the date to now, negative for a date to come. */
export const calculateDaysDifference = (date: DateInput): number => dayjs().diff(date, 'day')
