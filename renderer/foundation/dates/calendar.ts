import { dayjs } from './dayjs.ts'
import type { DateInput } from './dayjs.ts'

/** Whole days from the date until now; negative for a date in the future. */
export const calculateDaysDifference = (date: DateInput): number => dayjs().diff(date, 'day')
