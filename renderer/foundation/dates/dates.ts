/** Everything that shows or reckons dates and lengths of time. */
export {
  addDay,
  calculateDaysDifference,
  DATE_90_DAYS_AGO,
  getStartEndCurrentMonth,
  getTodayTime,
  isTimeBeyondCurrentTime,
  subtractDay,
} from './calendar.ts'
export { useCountdown } from './countdown.ts'
export { TimeFromNow } from './time-from-now.tsx'
export { DateFilterCodec, DateFilterCustomCodec, DateFilterHelper } from './date-filter.ts'
export type { DateFilter, DateFilterCustom } from './date-filter.ts'
export { dayjs } from './dayjs.ts'
export type { DateInput, Dayjs } from './dayjs.ts'
export {
  calculateRemainingTime,
  formatDuration,
  formatNumberToDuration,
  formatTimeDuration,
  normalizeDuration,
} from './durations.ts'
export {
  buildName,
  formatDate,
  formatDateFromNow,
  formatDatetime,
  formatHourPeriod,
  formatPrefferedDateFormat,
  getLocalTimeZone,
  isUkPreferredDateFormat,
} from './format.ts'
export * from './patterns.ts'
