/** Formats and calculates dates and durations. */
export { calculateDaysDifference } from './calendar.ts'
export { useCountdown } from './countdown.ts'
export { TimeFromNow } from './time-from-now.tsx'
export { DateFilterHelper } from './date-filter.ts'
export type { SavedDateFilter } from './date-filter.ts'
export { dayjs } from './dayjs.ts'
export type { DateInput, Dayjs } from './dayjs.ts'
export {
  calculateRemainingTime,
  formatDuration,
  formatNumberToDuration,
  normalizeDuration,
} from './durations.ts'
export {
  buildName,
  formatDate,
  formatDatetime,
  formatPrefferedDateFormat,
  getLocalTimeZone,
} from './format.ts'
export * from './patterns.ts'
